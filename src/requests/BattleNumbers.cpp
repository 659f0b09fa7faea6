/*
 * Reads the counts of the running battle straight from M3Game and M3PlayerTeam and writes them
 * into a request's dictionary, or sums up the heroes in a BattleCrew. Both singletons are used
 * without a test, so a battle must exist.
 */
#include "requests/BattleNumbers.h"
#include "battle/actors/M3PlayerTeam.h"
#include "battle/rules/M3Game.h"
#include "engine/core/Value.h"

using engine::Value;

void BattleNumbers::SetItems(const Value& dict)
{
    const Value items = Value::NewObject();
    // Slots with the id NUM hold no item and are skipped.
    for (const auto& item : M3PlayerTeam::Instance()->BattleItems)
        if (item.m_id != eResourceType::NUM) items.Set(engine::EnumText(item.m_id), item.m_spent);
    dict.Set("items", items);
}

void BattleNumbers::SetTurns(const Value& dict)
{
    const M3Game& game = *M3Game::Instance();
    dict.Set("total_turns", game.TotalTurns());
    dict.Set("total_tile_hits", game.TotalTileHits());
    dict.Set("total_damage_buff_hits", game.TotalDamageBuffTileHits());
    dict.Set("total_mana_buff_hits", game.TotalManaBuffTileHits());
}

void BattleNumbers::SetAttacks(const Value& dict)
{
    dict.Set("total_enemy_hits", M3Game::Instance()->TotalEnemyAttacks());
    dict.Set("total_enemy_specials", M3Game::Instance()->TotalEnemySpecials());
}

// Fallen heroes are listed too, but add nothing to m_alive.
BattleCrew::BattleCrew()
{
    float left = 0, full = 0;
    for (const auto& hero : M3PlayerTeam::Instance()->Heroes) {
        if (!hero) continue;
        m_alive += hero->Health > 0;
        // Health below 0 counts as 0, so that it does not lessen the others' share.
        left += std::max(hero->Health, 0.f);
        full += float(hero->HealthStat());
        m_heroes.push_back(hero->Hero->m_defId);
        m_records.push_back(hero->Hero);
        m_cars.push_back(hero->Car);
    }
    // Two heroes of 100 with 50 and -10 left give 50 / 200 = 0.25. With no heroes it stays 0 and
    // nothing is divided by 0.
    if (full > 0) m_health = left / full;
}
