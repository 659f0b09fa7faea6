#pragma once
// The titan that the player's clan fights together: what is left of it, who has hit it, and the chest that it leaves. The server tells all
// of it and moves it on.
#include "gamedata/GameEnums.h"
#include <memory>
#include <string>
#include <vector>

namespace ZT {
class DictReader;
class DictSerialiser;
}
struct TitanDefinition;

class TitanData {
public:
    enum class eState { NONE, WAIT, ACTIVE };
    using eMode = eTitanMode;
    struct TitanEnemy {
        int m_health = 0, m_maxHealth = 0; // what is left may be below 0
        void Serialise(ZT::DictSerialiser& serialiser);
    };
    struct TitanStage {
        std::vector<TitanEnemy> m_enemies;
        bool IsAlive() const; // any of them
        bool IsDefeated() const { return !IsAlive(); }
        void Serialise(ZT::DictSerialiser& serialiser);
    };
    struct KillAllTitansMode {
        std::string m_titanId; // its definition
        std::vector<TitanStage> m_stages;
        bool IsDefeated() const;
        int GetTotalRemainingHealth() const;
        void Serialise(ZT::DictSerialiser& serialiser);
    };
    struct History { // an attack
        int m_playerId = 0, m_enemyIndex = 0, m_damage = 0;
        double m_ts = 0;
        void Serialise(ZT::DictSerialiser& serialiser);
    };
    struct Score {
        int m_playerId = 0, m_totalDamage = 0;
        void Serialise(ZT::DictSerialiser& serialiser);
    };

    eState m_state = eState::NONE;
    double m_finishTS = 0, m_nextTS = 0; // by the server's clock: when this event ends, when the next one begins
    eMode m_mode = eMode::NONE;
    std::shared_ptr<KillAllTitansMode> m_modeData; // none before the first titan
    std::vector<History> m_history;
    std::vector<Score> m_scores; // the largest damage first
    int m_chest = 0, m_chestParticipation = 0, m_chestTarget = 0;

    void Serialise(ZT::DictSerialiser& serialiser);
    void AddAttack(ZT::DictReader& reader);
    std::shared_ptr<const TitanDefinition> GetTitanDefinition() const; // none without a titan
    void GetArmorBuff(float& armor, float& max) const;                 // what its minions give it, those alive and all
};
ENUM_NAMES(TitanData::eState, NONE, WAIT, ACTIVE)
