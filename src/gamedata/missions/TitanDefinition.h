#pragma once
// The boss that a clan fights together. The first stage is the titan itself, the others are its minions, which lend it armour while they
// live.
#include "gamedata/missions/Mission.h"

struct TitanDefinition : Mission {
    static constexpr const char* TABLE = "mission/titans";
    enum class eTitanBuff { NONE, ARMOR };
    struct MinionBuff {
        eTitanBuff m_type = eTitanBuff::NONE;
        float m_amount = 0;

        void Serialise(ZT::DictSerialiser& serialiser);
    };
    eTitanMode m_mode = eTitanMode::NONE;
    int m_difficulty = 0;
    int m_totalHealth = 0;
    std::vector<MinionBuff> m_minionBuffs; // the first belongs to the second stage
    bool m_disabled = false;

    void Serialise(ZT::DictSerialiser& serialiser);
};
ENUM_NAMES(TitanDefinition::eTitanBuff, NONE, ARMOR)
