/*
 * Feeds the gameplay tracker with combos, tile hits and health changes, and compares the
 * statistics it writes for the server. The health changes reach it through the actors' health, not
 * by a direct call.
 */
#include "Battle.h"
#include "foundation/serialiser/DictWriter.h"
#include <gtest/gtest.h>

TEST(GameplayTracker, CountsWhatTheServerIsTold)
{
    Battle battle;
    battle.Start({{"DocksMob1_R", 100, 100, 1000}});
    GameplayTracker& tracker = *GameplayTracker::Instance();
    // The largest rise between two combos is from 3 to 7, so the delta is 4; the fall from 7 to 2
    // doesn't count.
    for (const int combo : {3, 7, 2, 5}) tracker.OnCombo(combo);
    // Empty and NUM are no colours and stay out of both the list and the total.
    for (const eElement colour : {eElement::Red, eElement::Yellow, eElement::Yellow, eElement::Empty, eElement::NUM})
        tracker.OnTileHit(colour);
    BattleActor &hero = battle.Hero(0), &enemy = *battle.Enemy(0).GetBattleActor();
    const auto hit = [&](BattleActor& target, float damage, eHitType type) { target.Health().DeductHealth(nullptr, damage, type); };
    hit(enemy, 300, eHitType::TILE);
    hit(enemy, 200, eHitType::TILE);
    hit(hero, 50, eHitType::TILE);
    // Negative damage is a heal; it counts as the second player special beside the hit on the
    // enemy.
    hit(hero, -20, eHitType::SPECIAL);
    // Only 500 health is left, so 500 is counted and not 900.
    hit(enemy, 900, eHitType::SPECIAL);

    ZT::DictWriter request;
    tracker.SerialisLogicAttackStats(request);
    const engine::Value sent = request.GetHashtable(), stats = sent["attack_stats"];
    EXPECT_EQ(sent["tile_stats"],
              engine::Value::NewObject({{"tiles_per_colour", engine::Value::NewList({1, 0, 0, 0, 2})}, {"total_hits", 3}}));
    const std::pair<const char*, double> expected[] = {{"max_combo", 7},          {"max_combo_delta", 4},  {"player_tile", 500},
                                                       {"player_max_tile", 300},  {"player_special", 500}, {"enemy_tile", 50},
                                                       {"player_heal", 20},       {"enemy_heal", 0},       {"num_player_specials", 2},
                                                       {"num_enemy_specials", 0}, {"num_enemy_attacks", 1}};
    for (const auto& [key, value] : expected) EXPECT_EQ(stats[key].AsDouble(), value) << key;

    GameplayTracker::TrackedStat stat;
    stat.Add(10), stat.Add(20);
    // The value is the mean of what was added, not the sum.
    EXPECT_EQ(stat.m_value, 15);
    EXPECT_EQ(stat.m_min, 10);
    EXPECT_EQ(stat.m_max, 20);
}
