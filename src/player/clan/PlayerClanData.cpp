#include "player/clan/PlayerClanData.h"
#include "app/analytics/Analytics.h"
#include "foundation/serialiser/DictReader.h"
#include "player/PlayerData.h"
#include "server/ServerTime.h"

using ZT::DictReader;

PlayerClanData::PlayerClanData()
{
    Handle("setClanMemberData", &PlayerClanData::SetClanMemberData);
    Handle("setClanData", &PlayerClanData::SetClanData);
    Handle("setClanHelp", &PlayerClanData::SetClanHelp);
    Handle("setAllClanHelps", &PlayerClanData::SetAllClanHelps);
    Handle("deleteClanHelp", &PlayerClanData::DeleteClanHelp);
    Handle("setTitanData", &PlayerClanData::SetTitanData);
    Handle("addTitanAttack", &PlayerClanData::AddTitanAttack);
    m_warData.Init();
}

void PlayerClanData::Destroy()
{
    m_warData.Destroy();
    PlayerModel::Destroy();
}

void PlayerClanData::Login(int) { m_warData.Login(); }

void PlayerClanData::Update()
{
    if (IsPlayerInClan()) m_warData.Update();
}

// Who is in it

void PlayerClanData::SetClanData(ZT::DictReader& reader)
{
    int id = -1;
    reader.Serialise("clan_id", id);
    std::shared_ptr<ClanData>& clan = m_clanDatas[id];
    if (!clan) clan = std::make_shared<ClanData>();
    clan->Serialise(reader);
    m_clanHelpUpdated();
}

// A clan that the server hasn't told of counts as none.
void PlayerClanData::SetClanMemberData(ZT::DictReader& reader)
{
    int clanId = -1, playerId = -1;
    reader.Serialise("clan_id", clanId);
    reader.Serialise("player_id", playerId);
    const auto found = clanId > 0 ? m_clanDatas.find(clanId) : m_clanDatas.end();
    const std::shared_ptr<ClanData> clan = found == m_clanDatas.end() ? nullptr : found->second;
    if (clan) clan->UpdateMember(playerId, reader);
    if (playerId != PlayerData::GetPlayerId()) return;
    m_playerClanData = clan;
    m_warData.PlayerWarClan.m_clanId = clanId;
    m_playerUpdatedEvents();
    Analytics::DoUserUpdate();
}

std::shared_ptr<ClanMember> PlayerClanData::FindPlayerData(int playerId) const
{
    return m_playerClanData ? m_playerClanData->GetMember(playerId) : nullptr;
}

ClanMember::eRole PlayerClanData::GetMemberRole(int playerId) const
{
    const auto member = FindPlayerData(playerId);
    return member ? member->m_role : ClanMember::eRole::MEMBER;
}

ClanMember::eRole PlayerClanData::GetOwnRole() const { return GetMemberRole(PlayerData::GetPlayerId()); }

// Help with buildings

void PlayerClanData::SetAllClanHelps(ZT::DictReader& reader)
{
    reader.Serialise("helps", m_helps);
    std::erase(m_helps, nullptr);
    m_clanHelpUpdated();
}

void PlayerClanData::SetClanHelp(ZT::DictReader& reader)
{
    std::string uid;
    reader.Serialise("help_uid", uid);
    Help help = GetHelpData(uid);
    if (!help) m_helps.push_back(help = std::make_shared<ClanHelp>());
    help->Serialise(reader);
    m_clanHelpUpdated();
}

void PlayerClanData::DeleteClanHelp(ZT::DictReader& reader)
{
    std::string uid;
    reader.Serialise("help_uid", uid);
    const Help help = GetHelpData(uid);
    if (!help) return;
    std::erase(m_helps, help);
    m_clanHelpUpdated();
}

PlayerClanData::Help PlayerClanData::GetHelpData(std::string_view uid) const
{
    const auto help = std::ranges::find(m_helps, uid, &ClanHelp::m_helpId);
    return help == m_helps.end() ? nullptr : *help;
}

PlayerClanData::Help PlayerClanData::GetNextPlayerHelp() const
{
    if (!IsPlayerInClan()) return nullptr;
    const int player = PlayerData::GetPlayerId();
    const auto help = std::ranges::find_if(m_helps, [&](const Help& one) {
        return one->m_playerId == player && one->m_numToCollect > 0 && !m_expiredHelps.contains(one->m_helpId);
    });
    return help == m_helps.end() ? nullptr : *help;
}

void PlayerClanData::_ExpireHelp(ClanHelp& help)
{
    constexpr double LONG_AGO = 600; // seconds
    help.m_expireTS = ServerTime::GetCurrentTimeInSeconds() - LONG_AGO;
    m_expiredHelps.insert(help.m_helpId);
}

// The titan

void PlayerClanData::SetTitanData(ZT::DictReader& reader)
{
    m_titanData.Serialise(reader);
    m_titanUpdatedEvents();
}

void PlayerClanData::AddTitanAttack(ZT::DictReader& reader)
{
    m_titanData.AddAttack(reader);
    m_titanUpdatedEvents();
}

bool PlayerClanData::HasTitanChest() const { return PlayerData::GetMailbox()->HasMail("titan_chest"); }
bool PlayerClanData::HasWarChest() const { return PlayerData::GetMailbox()->HasMail("war_chest"); }
