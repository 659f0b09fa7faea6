#pragma once
// What the stores have no room for.
#include "engine/core/Event.h"
#include "engine/core/Value.h"
#include "gamedata/ResourceCollection.h"
#include "player/Mailbox.h"
#include <string>

std::string NameGoods(const engine::Value& goods); // "120 cash, 3 recruits", of {"cash": 120, "recruits": 3}
engine::Value FindLost(const ResourceCollection& given);
engine::Value FindLost(const Mailbox::Mails& taken);
// Asks first, unless nothing would be lost.
void AcceptLoss(const engine::Value& lost, engine::Action<> goOn, engine::Action<> leave = {});
