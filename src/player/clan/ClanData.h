#pragma once
// A clan, as far as the game uses clans yet: who is in it. The server tells; it is only read.
#include "player/clan/ClanMember.h"
#include <memory>
#include <vector>

class ClanData {
public:
    int m_clanId = -1; // above 0 for a real clan
    std::string m_name;
    std::vector<std::shared_ptr<ClanMember>> m_members;

    std::shared_ptr<ClanMember> GetMember(int playerId) const;                              // none when he isn't in it
    std::shared_ptr<ClanMember> UpdateMember(int playerId, ZT::DictSerialiser& serialiser); // who joins now is added
    void Serialise(ZT::DictSerialiser& serialiser);
};
