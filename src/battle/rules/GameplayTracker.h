#pragma once
// Counts what happens in a battle. The requests that end a mission and its analytics carry the numbers.
#include "battle/BattleEnums.h"
#include "engine/core/Value.h"
#include "foundation/scene/SceneSingleton.h"
#include "gamedata/GameEnums.h"
#include <array>
#include <limits>
#include <string>
#include <string_view>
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

    int TitanStuns = 0;
    int BombsTriggered = 0;
    int GemsTriggered = 0;
    int NumMatch5 = 0; // of five and more
    float PlayerHealHP = 0, EnemyHealHP = 0;

    void Reset();
    void OnWaveStarted();
    void OnTileHit(eElement tileColour);
    void OnCombo(int currentCombo);
    void OnMatch5() { ++NumMatch5; }
    void OnTriggerBomb() { ++BombsTriggered; }
    void OnTriggerGem() { ++GemsTriggered; }
    void OnStunTitan() { ++TitanStuns; }
    void OnTurnFinished();
    void OnHealthChanged(eActorType actorType, float healthChange, eHitType hitType); // positive: lost

    int MaxCombo() const { return m_maxCombo; }
    const PerHitType& GetPlayerDamageStats() const { return m_playerDamageStats; } // dealt by the player
    const PerHitType& GetEnemyDamageStats() const { return m_enemyDamageStats; }

    void SerialisLogicAttackStats(ZT::DictSerialiser& request) const; // "attack_stats" and "tile_stats"
    void AddAnalyticsAttackStats(engine::Value& parameters) const;    // with "attack_stats." in front

private:
    void UpdateSumStats(); // at most once a frame
    template <class F> void ForEachStat(std::string_view prefix, F store) const;

    int m_maxCombo = 0, m_maxComboDelta = 0, m_lastCombo = 0;
    PerHitType m_playerDamageStats{}, m_playerMaxDamageStats{}, m_enemyDamageStats{};
    std::array<int, 5> m_tileHitsPerColour{};
    int m_totalTileHits = 0;
    int m_numEnemyAttacks = 0, m_numEnemySpecials = 0, m_numPlayerSpecials = 0;
    int m_minEnemyTurnsToAttack = 0, m_maxTurnsToEnemyAttack = 0, m_turnsToEnemyAttack = 0;
    TrackedStat m_totalPlayerStats, m_totalEnemyStats, m_totalPlayerSpecialStats, m_totalEnemySpecialStats, m_totalItemStats;
    std::vector<int> m_battleItemDebug;
    uint64_t m_lastSumFrame = 0;
    static const bool g_described;
};
