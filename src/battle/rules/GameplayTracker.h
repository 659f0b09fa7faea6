#pragma once
// Counts what happens in a battle. The requests that end a mission and its analytics carry the numbers.
#include "battle/BattleEnums.h"
#include "engine/core/Value.h"
#include "foundation/scene/SceneSingleton.h"
#include "gamedata/GameEnums.h"
#include <array>
#include <limits>
#include <string>
#include <vector>

namespace ZT {
class DictSerialiser;
}

class GameplayTracker : public ZT::SceneSingleton<GameplayTracker> {
public:
    using PerHitType = std::array<float, size_t(eHitType::NUM)>;

    // A number that is looked at again and again.
    struct TrackedStat {
        float m_value = 0, m_min = std::numeric_limits<float>::max(), m_max = std::numeric_limits<float>::lowest();
        void Add(float value);
    };

    void Reset() { m_numbers = {}; }
    void OnWaveStarted();
    void OnTileHit(eElement tileColour);
    void OnCombo(int currentCombo);
    void OnMatch5() { ++m_numbers.m_match5; } // five and more
    void OnTriggerBomb() { ++m_numbers.m_bombs; }
    void OnTriggerGem() { ++m_numbers.m_gems; }
    void OnStunTitan() { ++m_numbers.m_titanStuns; }
    void OnTurnFinished();
    void OnHealthChanged(eActorType actorType, float healthChange, eHitType hitType); // positive: lost

    int TitanStuns() const { return m_numbers.m_titanStuns; }
    int BombsTriggered() const { return m_numbers.m_bombs; }
    int GemsTriggered() const { return m_numbers.m_gems; }
    int NumMatch5() const { return m_numbers.m_match5; }
    int MaxCombo() const { return m_numbers.m_maxCombo; }
    float PlayerHealHP() const { return m_numbers.m_playerHeal; }
    float EnemyHealHP() const { return m_numbers.m_enemyHeal; }
    const PerHitType& GetPlayerDamageStats() const { return m_numbers.m_playerDamage; } // dealt by the player
    const PerHitType& GetEnemyDamageStats() const { return m_numbers.m_enemyDamage; }

    void SerialisLogicAttackStats(ZT::DictSerialiser& request) const;    // "attack_stats" and "tile_stats"
    void AddAnalyticsAttackStats(const engine::Value& parameters) const; // with "attack_stats." in front

private:
    struct Numbers {
        int m_titanStuns = 0, m_bombs = 0, m_gems = 0, m_match5 = 0;
        int m_maxCombo = 0, m_maxComboDelta = 0, m_lastCombo = 0;
        PerHitType m_playerDamage{}, m_playerMaxDamage{}, m_enemyDamage{};
        float m_playerHeal = 0, m_enemyHeal = 0;
        std::array<int, 5> m_tileHitsPerColour{};
        int m_totalTileHits = 0;
        int m_enemyAttacks = 0, m_enemySpecials = 0, m_playerSpecials = 0;
        int m_minEnemyTurnsToAttack = 0, m_maxTurnsToEnemyAttack = 0, m_turnsToEnemyAttack = 0;
        TrackedStat m_playerStats, m_enemyStats, m_playerSpecialStats, m_enemySpecialStats, m_itemStats;
    };
    void UpdateSumStats(); // at most once a frame
    void SumItems();
    void Store(const engine::Value& stats, const std::string& prefix) const;

    Numbers m_numbers;
    std::vector<int> m_battleItems; // count of each, and what its effects do
    uint64_t m_lastSumFrame = 0;
    static const bool g_described;
};
