#pragma once
// Whether a game and the server that it runs know the same of the player, once all requests are answered.
#include "engine/core/Value.h"
#include <string>

engine::Value AccountOnServer(); // as its file has it
std::string WhereTheyDiffer();   // "cash: 500 here, 400 there" for each; empty when they agree
