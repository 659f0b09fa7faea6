#pragma once
// "120 cash, 3 recruits", of {"cash": 120, "recruits": 3}. For lines that tell what the stores have no room for.
#include "engine/core/Value.h"
#include <string>

std::string NameGoods(const engine::Value& goods);
