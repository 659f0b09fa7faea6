#include "player/clan/ClanData.h"
#include "foundation/serialiser/DictSerialiser.h"

void ClanMember::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("player_id", m_playerId);
    int role = 0; // also of who comes without one
    serialiser.Serialise("role", role);
    m_role = eRole(std::clamp(role, 0, int(eRole::OWNER)));
    serialiser.Serialise("n", m_name);
}

std::shared_ptr<ClanMember> ClanData::GetMember(int playerId) const
{
    const auto member = std::ranges::find(m_members, playerId, &ClanMember::m_playerId);
    return member == m_members.end() ? nullptr : *member;
}

std::shared_ptr<ClanMember> ClanData::UpdateMember(int playerId, ZT::DictSerialiser& serialiser)
{
    std::shared_ptr<ClanMember> member = GetMember(playerId);
    if (!member) m_members.push_back(member = std::make_shared<ClanMember>(playerId));
    member->Serialise(serialiser);
    return member;
}

void ClanData::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("clan_id", m_clanId);
    if (m_clanId <= 0) {
        m_name.clear();
        m_members.clear();
        return;
    }
    serialiser.Serialise("name", m_name);
    serialiser.Serialise("members", m_members);
    std::erase(m_members, nullptr);
}
