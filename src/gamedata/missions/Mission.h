#pragma once
// A mission as it is played: its stages with their enemies. The mission flow builds one from a definition, or copies one that a table gives
// whole.
#include "gamedata/AssetKeys.h"
#include "gamedata/GameEnums.h"
#include <string>
#include <vector>

namespace ZT {
class DictSerialiser;
}

// How a mission is staged.
NAMED_ENUM(ePresentationType, Standard, Race, EnemyCountdown, War)

struct MissionEnemy {
    std::string m_id; // of its definition
    int m_attack = 0;
    int m_defence = 0;
    int m_health = 0;
    int m_currentHealth = -1; // set by the battle; -1: full

    void Serialise(ZT::DictSerialiser& serialiser);
};

// A piece of scenery that takes part as an actor.
struct MissionProp {
    std::string m_actorId;
    std::string m_template; // in "Actors/"
    std::string m_spawnPoint;

    void Serialise(ZT::DictSerialiser& serialiser);
};

struct MissionStage {
    std::string m_locale;
    std::string m_layout; // its name ends with the number of enemies that it has places for
    std::vector<MissionEnemy> m_enemies;

    void Serialise(ZT::DictSerialiser& serialiser);
    void GetRequiredAssetBundles(AssetKeys& scenes, AssetKeys& templates) const;
};

struct Mission {
    std::string m_id;
    ePresentationType m_presentationType = ePresentationType::Standard;
    std::vector<MissionStage> m_stages;
    std::vector<MissionProp> m_props;

    void Serialise(ZT::DictSerialiser& serialiser);
    void GetRequiredAssetBundles(AssetKeys& scenes, AssetKeys& templates) const; // of all stages, without the props
    // Asks for the downloads of this stage and of those that follow in the same locale.
    void LoadRequiredAssetBundles(int stageIndex) const;
};

struct TutorialMissionDefinition : Mission {
    std::vector<int> m_enemyMoves; // how many moves each enemy waits

    void Serialise(ZT::DictSerialiser& serialiser);
};
