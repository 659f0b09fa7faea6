/*
 * Maps achievements and tasks to what their progress is measured by; it counts nothing itself. An
 * achievement can go by a building's level, a number of buildings, a hero, the campaign or a
 * player's counter, a task only by a counter. Both share the same counters, so farmed cash serves
 * cash_col and collect_farm_cash alike.
 */
#include "rules/WhatCounts.h"

namespace WhatCounts {

static Measure Level(eBuildingType type) { return {Measure::eKind::BuildingLevel, type}; }
static Measure Number(eBuildingType type) { return {Measure::eKind::NumBuildings, type}; }
// NUM fills the place of the building, which a counter doesn't have.
static Measure Counted(ePlayerCounter counter) { return {Measure::eKind::Counter, eBuildingType::NUM, counter}; }

Measure GetMeasure(AchievementParams::eAchievementId id)
{
    using Id = AchievementParams::eAchievementId;
    using enum eBuildingType;
    // There is no default, so a compiler that checks switches over enums can point out an
    // achievement added without a case here.
    switch (id) {
    case Id::hq_upg: return Level(stronghold);
    case Id::hero_lvl: return {Measure::eKind::HeroLevel};
    case Id::hero_asc: return {Measure::eKind::HeroAscension};
    case Id::hero_sum: return Counted(ePlayerCounter::heroes_summoned);
    case Id::hero_train: return Counted(ePlayerCounter::heroes_trained);
    case Id::train_num: return Number(training_camp);
    case Id::train_upg: return Level(training_camp);
    case Id::rec_num: return Number(recruits_store);
    case Id::rec_upg: return Level(recruits_store);
    case Id::rec_col: return Counted(ePlayerCounter::recruits_found);
    case Id::cashf_num: return Number(cash_farm);
    case Id::cashf_upg: return Level(cash_farm);
    case Id::cashs_upg: return Level(cash_store);
    case Id::cash_col: return Counted(ePlayerCounter::cash_farmed);
    case Id::metalf_num: return Number(metal_farm);
    case Id::metalf_upg: return Level(metal_farm);
    case Id::metals_num: return Number(metal_store);
    case Id::metals_upg: return Level(metal_store);
    case Id::metal_col: return Counted(ePlayerCounter::metal_farmed);
    case Id::raids_won: return Counted(ePlayerCounter::raids_won);
    case Id::clan_helps: return Counted(ePlayerCounter::clan_helps);
    case Id::campaign_prog: return {Measure::eKind::Campaign};
    case Id::NUM: break;
    }
    // Reached by NUM and by numbers that are no enumerator, such as one cast from data.
    throw std::out_of_range("there is no such achievement");
}

// Unlike GetMeasure, this doesn't throw: a task without a counter gives an empty optional, which
// the caller has to test. Both kinds of killing read enemies_killed, so they can't be told apart
// by it.
std::optional<ePlayerCounter> GetCounter(eTaskType task)
{
    switch (task) {
    case eTaskType::collect_farm_metal: return ePlayerCounter::metal_farmed;
    case eTaskType::collect_farm_cash: return ePlayerCounter::cash_farmed;
    case eTaskType::train_crew: return ePlayerCounter::heroes_trained;
    case eTaskType::find_recruits: return ePlayerCounter::recruits_found;
    case eTaskType::contact_crew: return ePlayerCounter::heroes_summoned;
    case eTaskType::win_raids: return ePlayerCounter::raids_won;
    case eTaskType::donate_buffs: return ePlayerCounter::buffs_donated;
    case eTaskType::kill_enemies:
    case eTaskType::kill_crew: return ePlayerCounter::enemies_killed;
    default: return {};
    }
}

}
