#pragma once
// What is known of the mission under way, whatever its kind. It stays until the next one is named.
#include "gamedata/clan/WarParams.h"
#include "gamedata/missions/MissionEnums.h"
#include "gamedata/missions/MissionParams.h"
#include <array>
#include <string>

struct PlayedMission {
    eMissionState m_state = eMissionState::Active;
    Mission m_mission;                        // its stages, as they are played
    int m_missionIndex = 0, m_stageIndex = 0; // in its list, and in it
    std::string m_titanId = "(none)";
    float m_enemyDamageMultiplier = 1, m_enemyHealthMultiplier = 1;

    int m_resourcesPerEnemy = 0;
    int m_enemiesKilled = 0;
    std::array<int, 5> m_enemiesKilledByColour{}; // from Red to Yellow

    // What helps the defenders of a war
    WarParams::eBuff m_warBuff = WarParams::eBuff::None;
    int m_warBuffTurns = 0, m_warBuffStrength = 0;
};
