#pragma once
// What achievements and tasks count.
#include "gamedata/goals/AchievementParams.h"
#include <optional>

// All that a player has done so far, one number each.
NAMED_ENUM(ePlayerCounter, heroes_trained, heroes_summoned, recruits_found, cash_farmed, metal_farmed, raids_won, clan_helps, buffs_donated,
           titans_completed, titans_defeated, sessions_lifetime, missions_lifetime, enemies_killed, heroes_killed, NUM)

namespace WhatCounts {

// Levels count from 0, as the targets in the table do.
struct Measure {
    enum class eKind { BuildingLevel, NumBuildings, HeroLevel, HeroAscension, Counter, Campaign };
    eKind m_kind = eKind::Campaign;
    eBuildingType m_building = eBuildingType::NUM; // the highest of them, or how many stand
    ePlayerCounter m_counter = ePlayerCounter::NUM;
};
Measure GetMeasure(AchievementParams::eAchievementId id);

std::optional<ePlayerCounter> GetCounter(eTaskType task); // none for what the game counts itself

}
