/*
 * Writes parts of a finished battle's report into dictionaries that the caller supplies. Each
 * method adds its own keys and leaves the others alone, so several can fill one dictionary in
 * turn.
 */
#include "requests/BattleReport.h"
#include "engine/core/Utf8.h"
#include <numeric>

using engine::EnumText, engine::Value;

// Gives 0 when no enemy is listed.
int BattleReport::TotalDamage() const { return std::accumulate(m_enemyDamage.begin(), m_enemyDamage.end(), 0); }

void BattleReport::SetItems(const Value& dict) const
{
    const Value items = Value::NewObject();
    for (const auto& [item, used] : m_items) items.Set(EnumText(item), used);
    dict.Set("items", items);
}

void BattleReport::SetTurns(const Value& dict) const
{
    dict.Set("total_turns", m_totalTurns);
    dict.Set("total_tile_hits", m_tileHits);
    dict.Set("total_damage_buff_hits", m_damageBuffHits);
    dict.Set("total_mana_buff_hits", m_manaBuffHits);
}

void BattleReport::SetEnemyTurns(const Value& dict) const
{
    dict.Set("total_enemy_hits", m_enemyHits);
    dict.Set("total_enemy_specials", m_enemySpecials);
}

void BattleReport::SetMoves(const Value& dict) const
{
    dict.Set("moves_made", m_moves);
    dict.Set("auto_moves_made", m_autoMoves);
}

// Copies entry by entry into the top level of dict; a key that is already there gets the new
// value.
static void AddAll(const Value& dict, const Value& others)
{
    for (const auto& [key, value] : others.Entries()) dict.Set(key, value);
}

void BattleReport::SetAttackStats(const Value& dict) const { AddAll(dict, m_attackStats); }
void BattleReport::LogAttackStats(const Value& dict) const { AddAll(dict, m_attackStatsToLog); }

void BattleReport::LogColours(const Value& dict) const
{
    // The index is taken as the eElement value, so the array must follow the order of that enum.
    // Index 0 is Red and gives "colors_killed_red"; colours without kills are written as 0.
    for (size_t colour = 0; colour < m_enemiesKilledByColour.size(); ++colour)
        dict.Set("colors_killed_" + engine::LowerCase(std::string(EnumText(eElement(colour)))), m_enemiesKilledByColour[colour]);
}

void BattleReport::LogGems(const Value& dict) const
{
    dict.Set("total_gems", m_gems);
    dict.Set("max_combo", m_maxCombo);
}

void BattleReport::LogFramerate(const Value& dict) const
{
    // Without a measurement the three keys are left out, so that no framerate of 0 is reported.
    if (!m_framerate) return;
    dict.Set("average_fps", m_framerate->m_average);
    dict.Set("min_fps", m_framerate->m_lowest);
    dict.Set("time_elapsed", m_framerate->m_seconds);
}
