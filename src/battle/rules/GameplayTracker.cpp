/*
 * Keeps running numbers of a battle and writes them out under text keys. Event calls raise
 * counters directly, while the start of a wave, the end of a turn and each health change also ask
 * for a fresh sample of the strength of both sides and of the equipped items. Samples go into
 * smoothed values with their extremes. At the end, one routine writes the attack numbers both for
 * the request and for analytics, differing in the prefix of the keys.
 */
#include "battle/rules/GameplayTracker.h"
#include "battle/actors/EnemyActor.h"
#include "battle/actors/M3PlayerTeam.h"
#include "battle/actors/PlayerHeroActor.h"
#include "battle/rules/M3Game.h"
#include "engine/core/Describe.h"
#include "engine/core/Utf8.h"
#include "engine/core/World.h"
#include "foundation/serialiser/DictSerialiser.h"
#include "gamedata/missions/BattleItemParams.h"

using engine::Value;

void GameplayTracker::TrackedStat::Add(float value)
{
    // Half old, half new, so recent samples weigh most: 100, 200 and 50 give 100, then 150, then
    // 100. The first sample is taken whole, as halving it against the starting 0 would pull it
    // down. The extremes see the raw samples, here 50 and 200.
    m_value = m_value > 0 ? (m_value + value) * 0.5f : m_value + value;
    m_max = std::max(m_max, value);
    m_min = std::min(m_min, value);
}

void GameplayTracker::OnWaveStarted()
{
    // Enemies of the last wave must not weigh on the average of the new one; the player's numbers
    // carry on.
    m_numbers.m_enemyStats = m_numbers.m_enemySpecialStats = {};
    UpdateSumStats();
}

void GameplayTracker::OnTileHit(eElement tileColour)
{
    // A colour without a slot of its own is left out of the total too, so the total stays the sum
    // of the slots. The cast also turns a negative value away.
    if (size_t(tileColour) >= m_numbers.m_tileHitsPerColour.size()) return;
    ++m_numbers.m_tileHitsPerColour[size_t(tileColour)];
    ++m_numbers.m_totalTileHits;
}

void GameplayTracker::OnCombo(int currentCombo)
{
    m_numbers.m_maxCombo = std::max(m_numbers.m_maxCombo, currentCombo);
    // Combos of 1, 4 and 2 leave a largest step of 3. The fall to 2 gives -2, which can't win, as
    // the maximum starts at 0.
    m_numbers.m_maxComboDelta = std::max(m_numbers.m_maxComboDelta, currentCombo - m_numbers.m_lastCombo);
    m_numbers.m_lastCombo = currentCombo;
}

void GameplayTracker::OnTurnFinished()
{
    ++m_numbers.m_turnsToEnemyAttack;
    UpdateSumStats();
}

void GameplayTracker::OnHealthChanged(eActorType actorType, float healthChange, eHitType hitType)
{
    // A change of zero or below takes the healing path, where subtracting it makes the healed sum
    // grow.
    const bool isEnemy = actorType == eActorType::ENEMY, isHurt = healthChange > 0;
    const size_t kind = size_t(hitType);
    if (!isHurt) {
        (isEnemy ? m_numbers.m_enemyHeal : m_numbers.m_playerHeal) -= healthChange;
    } else if (isEnemy) {
        // The at() call throws for a hit type outside the array, so the plain index after it is
        // reached only with a valid one.
        m_numbers.m_playerDamage.at(kind) += healthChange;
        m_numbers.m_playerMaxDamage[kind] = std::max(m_numbers.m_playerMaxDamage[kind], healthChange);
    } else {
        m_numbers.m_enemyDamage.at(kind) += healthChange;
        if (hitType == eHitType::TILE) {
            ++m_numbers.m_enemyAttacks;
            // Reads the turns since the last tile hit on the player's side and starts again from
            // 0. After three finished turns the first hit offers 3, and a second one in the same
            // turn offers 0.
            m_numbers.m_maxTurnsToEnemyAttack =
                std::max(m_numbers.m_maxTurnsToEnemyAttack, std::exchange(m_numbers.m_turnsToEnemyAttack, 0));
        }
    }
    // Enemy hurt or player healed means that the player's special did it; enemy healed or player
    // hurt means the enemy's. Each health change counts, not each cast.
    if (hitType == eHitType::SPECIAL) ++(isEnemy == isHurt ? m_numbers.m_playerSpecials : m_numbers.m_enemySpecials);
    UpdateSumStats();
}

static int StatsOf(const BattleActorData& data) { return data.HealthStat() + data.AttackStat() + data.DefenceStat(); }

static int PowerOf(const ActorSpecial::Effect& effect)
{
    // Powers count by size, whatever their sign: a power of -20, a secondary power of 5 and 3
    // turns make 28.
    return std::abs(effect.m_power) + std::abs(effect.m_secondaryPower) + effect.m_turns;
}

static void AddSums(const BattleActors& actors, size_t count, GameplayTracker::TrackedStat& stats, GameplayTracker::TrackedStat& specials)
{
    // Guards the divisions below. With no enemy alive the stats keep their last values instead of
    // taking in a zero.
    if (count == 0) return;
    int64_t sum = 0, special = 0;
    for (const auto& actor : actors) {
        sum += StatsOf(*actor->Data());
        for (const auto& effect : actor->GetSpecialEffects()) special += PowerOf(*effect);
    }
    // Whole-number division drops the fraction: 1000 over 3 goes in as 333.
    stats.Add(float(sum / int64_t(count)));
    specials.Add(float(special / int64_t(count)));
}

void GameplayTracker::UpdateSumStats()
{
    const uint64_t frame = engine::World::Current().Frame();
    const auto game = M3Game::Instance();
    // Many hits can land in one frame, and without this each would push the smoothed values
    // further. The frame is noted even when there is no game.
    if (std::exchange(m_lastSumFrame, frame) == frame || !game) return;
    BattleActors heroes, enemies;
    for (const auto& hero : game->PlayerActors())
        if (hero) heroes.push_back(hero->GetBattleActor());
    for (const auto& enemy : game->GetEnemies()) {
        if (!enemy || enemy->Health().IsDead()) continue;
        enemies.push_back(enemy->GetBattleActor());
        m_numbers.m_minEnemyTurnsToAttack = std::min(m_numbers.m_minEnemyTurnsToAttack, enemy->MovesUntilAttack());
    }
    // Heroes are divided by the number of places in the team, so an empty place lowers the
    // average; enemies are divided by the living ones alone.
    AddSums(heroes, game->PlayerActors().size(), m_numbers.m_playerStats, m_numbers.m_playerSpecialStats);
    AddSums(enemies, enemies.size(), m_numbers.m_enemyStats, m_numbers.m_enemySpecialStats);
    SumItems();
}

void GameplayTracker::SumItems()
{
    // The list is rebuilt for each sample, so what gets stored is the latest state of the items
    // and not a history.
    m_battleItems.clear();
    for (const M3PlayerTeam::EquippedBattleItem& item : M3PlayerTeam::Instance()->BattleItems) {
        if (item.m_id == eResourceType::NUM) continue;
        // Goes in before the definition is looked up, so an item without one still adds its count.
        // A count of 3 with one effect of power -50, secondary power 0 and 2 turns gives 3, 50, 0,
        // 2, and so 55 in the sum.
        m_battleItems.push_back(item.m_count);
        const auto definition = FindRow(BattleItemParams::Instance()->m_items, &BattleItemParams::BattleItemDefinition::m_id, item.m_id);
        if (!definition) continue;
        for (const ActorSpecial::Effect& effect : definition->m_effects)
            m_battleItems.insert(m_battleItems.end(),
                                 {std::abs(effect.m_power), std::abs(effect.m_secondaryPower), std::abs(effect.m_turns)});
    }
    int sum = 0;
    for (const int number : m_battleItems) sum += number;
    m_numbers.m_itemStats.Add(float(sum));
}

void GameplayTracker::Store(const Value& stats, const std::string& prefix) const
{
    const auto store = [&](const std::string& key, const Value& value) { stats.Set(prefix + key, value); };
    for (size_t i = 0; i < m_numbers.m_playerDamage.size(); ++i) {
        // The keys come from the text of the hit type, so changing that text changes the keys that
        // are sent.
        const std::string kind = engine::LowerCase(engine::EnumText(eHitType(i)));
        store("player_" + kind, m_numbers.m_playerDamage[i]);
        store("player_max_" + kind, m_numbers.m_playerMaxDamage[i]);
        store("enemy_" + kind, m_numbers.m_enemyDamage[i]);
    }
    store("player_heal", m_numbers.m_playerHeal);
    store("enemy_heal", m_numbers.m_enemyHeal);
    const auto track = [&](const std::string& key, const TrackedStat& stat) {
        store(key, stat.m_value);
        store(key + "_min", stat.m_min);
        store(key + "_max", stat.m_max);
    };
    track("player_total_stats", m_numbers.m_playerStats);
    track("enemy_total_stats", m_numbers.m_enemyStats);
    track("special_player_total_stats", m_numbers.m_playerSpecialStats);
    track("special_enemy_total_stats", m_numbers.m_enemySpecialStats);
    track("item_total_stats", m_numbers.m_itemStats);
    store("max_combo", m_numbers.m_maxCombo);
    store("max_combo_delta", m_numbers.m_maxComboDelta);
    store("num_enemy_attacks", m_numbers.m_enemyAttacks);
    store("num_enemy_specials", m_numbers.m_enemySpecials);
    store("num_player_specials", m_numbers.m_playerSpecials);
    store("min_turns_to_enemy_attack", m_numbers.m_minEnemyTurnsToAttack);
    store("max_turns_to_enemy_attack", m_numbers.m_maxTurnsToEnemyAttack);
    stats.Set("battle_item_stats", Value::NewList(m_battleItems));
}

void GameplayTracker::SerialisLogicAttackStats(ZT::DictSerialiser& request) const
{
    // Without a prefix, as these numbers get an object of their own under "attack_stats".
    Value attackStats = Value::NewObject(64);
    Store(attackStats, "");
    request.Serialise("attack_stats", attackStats);
    Value tileStats =
        Value::NewObject({{"tiles_per_colour", Value::NewList(m_numbers.m_tileHitsPerColour)}, {"total_hits", m_numbers.m_totalTileHits}});
    request.Serialise("tile_stats", tileStats);
}

// Here the numbers go straight into the caller's object, next to its other keys, as in
// "attack_stats.max_combo".
void GameplayTracker::AddAnalyticsAttackStats(const Value& parameters) const { Store(parameters, "attack_stats."); }

const bool GameplayTracker::g_described = engine::Describe<GameplayTracker>("GameplayTracker");
