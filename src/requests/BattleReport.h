#pragma once
// How a battle went. MissionController takes one report when it ends; the requests and the analytics that tell of it write it out.
#include "engine/core/Value.h"
#include "gamedata/GameEnums.h"
#include "gamedata/missions/MissionEnums.h"
#include "player/roster/RosterData.h"
#include <array>
#include <optional>
#include <string>
#include <vector>

struct BattleReport {
    // The mission
    eMissionState m_state = eMissionState::Active;
    int m_waveIndex = 0, m_numWaves = 0; // the stage in which it ended
    std::string m_teamId;                // who fought; needs not be in the roster
    int m_resourceTotal = 0;
    int m_enemiesKilled = 0;
    std::array<int, 5> m_enemiesKilledByColour{}; // from Red to Yellow

    // The player's heroes, as the battle has left them
    RosterData::Heroes m_heroes;
    RosterData::Cars m_cars;
    int m_heroesAlive = 0;
    float m_health = 0;                                 // of all together, 0 to 1
    std::vector<std::pair<eResourceType, int>> m_items; // how many of each battle item were used

    // The battle
    int m_totalTurns = 0, m_tileHits = 0, m_damageBuffHits = 0, m_manaBuffHits = 0; // of the player
    int m_enemyHits = 0, m_enemySpecials = 0;
    std::vector<int> m_enemyDamage; // that each enemy took, by their places
    float m_timeRemaining = 0;      // seconds
    int m_moves = 0, m_autoMoves = 0;
    int m_gems = 0, m_match5 = 0, m_maxCombo = 0, m_titanStuns = 0;
    engine::Value m_attackStats = engine::Value::NewObject();      // "attack_stats" and "tile_stats", as requests carry them
    engine::Value m_attackStatsToLog = engine::Value::NewObject(); // the first as the analytics have them

    // How it ran
    struct Framerate {
        float m_average = 0, m_lowest = 0, m_seconds = 0;
    };
    std::optional<Framerate> m_framerate; // none when nobody measured
    float m_loadTime = 0;                 // seconds

    bool IsWon() const { return m_state == eMissionState::Won; }
    int TotalDamage() const;

    // Writes parts of it, by the names that all share.
    void SetItems(const engine::Value& dict) const;
    void SetTurns(const engine::Value& dict) const;
    void SetEnemyTurns(const engine::Value& dict) const;
    void SetMoves(const engine::Value& dict) const;
    void SetAttackStats(const engine::Value& dict) const;
    void LogColours(const engine::Value& dict) const;
    void LogGems(const engine::Value& dict) const;
    void LogAttackStats(const engine::Value& dict) const;
    void LogFramerate(const engine::Value& dict) const;
};
