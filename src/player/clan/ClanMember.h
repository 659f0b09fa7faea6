#pragma once
// Somebody in a clan, and what members may do to others, by their roles.
#include "engine/core/Enum.h"
#include <string>

namespace ZT {
class DictSerialiser;
}

class ClanMember {
public:
    enum class eRole { MEMBER, ELDER, LEADER, OWNER };
    int m_playerId = 0, m_clanId = 0;
    eRole m_role = eRole::MEMBER;
    std::string m_name;
    int m_avatar = 0, m_level = 0, m_trophies = 0;
    int m_clanPosition = 0; // by trophies, from 1
    double m_joinTs = 0;    // by the server's clock
    int m_leagueMessage = 0, m_warChest = 0;
    void Serialise(ZT::DictSerialiser& serialiser);

    static bool CanKick(eRole own, eRole other) { return own >= eRole::LEADER && own > other; }
    static bool CanPromote(eRole own, eRole other)
    {
        return own == eRole::OWNER ? other < eRole::OWNER : own == eRole::LEADER && other == eRole::MEMBER;
    }
    static bool CanDemote(eRole own, eRole other)
    {
        return other == eRole::ELDER ? own >= eRole::LEADER : other == eRole::LEADER && own == eRole::OWNER;
    }
};
ENUM_NAMES(ClanMember::eRole, MEMBER, ELDER, LEADER, OWNER)
