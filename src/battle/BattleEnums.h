#pragma once
// Enumerations that the board, the rules, the actors and all that shows them share.
#include "engine/core/Enum.h"
#include "gamedata/missions/MissionEnums.h"

// What hurt or healed an actor.
NAMED_ENUM(eHitType, TILE, OVERTAKE, SPECIAL, POISON, BATTLE_ITEM, WAR_AID, NUM)

// What the number over a hit says: how strong it was, or what happened in its place. M3Game::eAttackStrength.
NAMED_ENUM(eAttackStrength, WEAK, NORMAL, STRONG, NO_HERO, HEAL, MISS, POISON, BUFFED, BURNING, REGEN, DODGE, IMMUNE, REFLECT, TAUNTING)

// Actor::eActorType
NAMED_ENUM(eActorType, ENEMY, PLAYER, ALLY, PROP, NUM)
