#include "player/clan/ClanData.h"
#include "foundation/serialiser/DictReader.h"
#include "gamedata/clan/ClanBuffParams.h"
#include "player/SoundNumbers.h"
#include "server/ServerTime.h"

void ClanMember::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("clan_id", m_clanId);
    serialiser.Serialise("player_id", m_playerId);
    serialiser.Serialise("league_msg", m_leagueMessage);
    serialiser.Serialise("war_chest", m_warChest);
    int role = 0; // also of who comes without one
    serialiser.Serialise("role", role);
    m_role = eRole(std::clamp(role, 0, int(eRole::OWNER)));
    serialiser.Serialise("join_ts", m_joinTs);
    serialiser.Serialise("n", m_name);
    serialiser.Serialise("a", m_avatar);
    serialiser.Serialise("l", m_level);
    serialiser.Serialise("t", m_trophies);
}

bool ClanData::IsUpToDate() const { return ServerTime::GetCurrentTimeInSeconds() < m_expireTime; }

std::shared_ptr<ClanMember> ClanData::GetMember(int playerId) const
{
    const auto member = std::ranges::find(m_members, playerId, &ClanMember::m_playerId);
    return member == m_members.end() ? nullptr : *member;
}

std::string ClanData::GetMemberName(int playerId) const
{
    const auto member = GetMember(playerId);
    return member ? member->m_name : "[Ex-member]";
}

std::string ClanData::GetOwnerName() const
{
    if (!m_ownerName.empty()) return m_ownerName;
    const auto owner = std::ranges::find(m_members, ClanMember::eRole::OWNER, &ClanMember::m_role);
    return owner == m_members.end() ? std::string() : (*owner)->m_name;
}

const ClanBuff* ClanData::GetBuff(ClanBuff::eCategory category) const
{
    return size_t(category) < m_buffs.size() ? &m_buffs[size_t(category)] : nullptr;
}

void ClanData::_DonateToBuff(ClanBuff::eCategory category, bool isSmallToken)
{
    m_buffs.at(size_t(category))._Donate(isSmallToken ? 1 : ClanBuffParams::Instance()->m_largeTokenValue);
}

std::shared_ptr<ClanMember> ClanData::UpdateMember(int playerId, ZT::DictSerialiser& serialiser)
{
    std::shared_ptr<ClanMember> member = GetMember(playerId);
    if (!member) m_members.push_back(member = std::make_shared<ClanMember>(playerId));
    member->Serialise(serialiser);
    return member;
}

void ClanData::UpdateBuff(ZT::DictSerialiser& serialiser)
{
    ClanBuff::eCategory category = INVALID;
    serialiser.Serialise("category", category);
    if (size_t(category) < m_buffs.size()) m_buffs[size_t(category)].Serialise(serialiser);
}

void ClanData::SerialiseBuffs(const ZT::DictSerialiser& serialiser)
{
    const engine::Value buffs = serialiser.GetHashtable()["buffs"];
    for (const engine::Value& buff : buffs.Items()) {
        ZT::DictReader reader(buff);
        UpdateBuff(reader);
    }
}

void ClanData::Serialise(ZT::DictSerialiser& serialiser)
{
    constexpr double COUNTS_FOR = 300; // seconds, unless the server says otherwise
    serialiser.Serialise("clan_id", m_clanId);
    if (!IsValid()) {
        m_ownerId = -1, m_expireTime = -1;
        m_name.clear(), m_motto.clear(), m_members.clear();
        return;
    }
    serialiser.Serialise("owner_id", m_ownerId);
    serialiser.Serialise("name", m_name);
    serialiser.Serialise("motto", m_motto);
    serialiser.Serialise("owner_name", m_ownerName);
    serialiser.Serialise("score", m_score);
    serialiser.Serialise("symbol", m_symbol);
    serialiser.Serialise("req_trophies", m_reqTrophies);
    serialiser.Serialise("lang_code", m_languageCode);
    SerialiseWithin(serialiser, "titan_difficulty", m_titanDifficulty, 0, MOST_LEVELS);
    std::string criteria;
    serialiser.Serialise("join_criteria", criteria);
    const size_t letter = criteria.size() == 1 ? std::string_view("EIAD").find(criteria) : std::string_view::npos;
    m_joinCriteria = letter == std::string_view::npos ? eJoinCriteria::INVALID : eJoinCriteria(letter);
    serialiser.Serialise("members", m_members);
    std::erase(m_members, nullptr);
    m_expireTime = ServerTime::GetCurrentTimeInSeconds() + COUNTS_FOR;
    serialiser.Serialise("expire_ts", m_expireTime);
    std::ranges::stable_sort(m_members, std::greater(), &ClanMember::m_trophies);
    for (size_t place = 0; place < m_members.size(); ++place) m_members[place]->m_clanPosition = int(place) + 1;
    SerialiseBuffs(serialiser);
}
