#pragma once
// What the stores have no room for.
#include "engine/core/Event.h"
#include "engine/core/Value.h"
#include "gamedata/GameEnums.h"
#include <string>

std::string NameGoods(const engine::Value& goods);                 // "120 cash, 3 recruits", of {"cash": 120, "recruits": 3}
int FindLost(eResourceType type, int amount);                      // of so much that is given
void AcceptLoss(const engine::Value& lost, engine::Action<> goOn); // asks first, unless nothing would be lost
