#pragma once
// Whether a game and the server that it runs know the same of the player, once all requests are answered.
#include <string>

std::string WhereTheyDiffer(); // "cash: 500 here, 400 there" for each; empty when they agree
