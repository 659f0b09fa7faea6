#pragma once
// What a member of a clan may do to others, by their roles. So far nobody is in a clan.
#include "engine/core/Enum.h"

class ClanMember {
public:
    enum class eRole { MEMBER, ELDER, LEADER, OWNER };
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
