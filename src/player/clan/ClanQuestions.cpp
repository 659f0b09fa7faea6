// What the members of a clan ask each other: to let somebody join, and to help with a building.
#include "foundation/serialiser/DictReader.h"
#include "foundation/serialiser/DictWriter.h"
#include "foundation/storage/PerPlayerPrefs.h"
#include "player/clan/PlayerClanData.h"
#include "player/WhoPlays.h"
#include "server/ServerTime.h"
#include "server/socket/ClientSocketController.h"

using ZT::DictReader;

static constexpr const char* SENT = "invites"; // what this device remembers of where the player wants to join

void PlayerClanData::SentInviteRequest::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("clan_id", m_clanId);
    serialiser.Serialise("ts", m_sentTime);
}

void PlayerClanData::LoadInviteRequests()
{
    constexpr double LAST_FOR = 7 * 86'400; // seconds
    m_sentInviteRequests.clear();
    DictReader(ZT::PerPlayerPrefs::GetString(SENT)).Serialise("invites", m_sentInviteRequests);
    const double oldest = ServerTime::GetCurrentTimeInSeconds() - LAST_FOR;
    std::erase_if(m_sentInviteRequests, [oldest](const SentInviteRequest& request) { return request.m_sentTime < oldest; });
    if (IsPlayerInClan()) ClearInviteRequest(GetClanId());
    ListenForAnswers();
}

// They come over the lasting connection, which nobody else may need.
void PlayerClanData::ListenForAnswers() const
{
    if (const auto socket = ClientSocketController::Instance(); socket && !m_sentInviteRequests.empty()) socket->Connect(false);
}

void PlayerClanData::SaveInviteRequests()
{
    ZT::DictWriter writer;
    writer.Serialise("invites", m_sentInviteRequests);
    ZT::PerPlayerPrefs::SetString(SENT, writer.ToJSON());
}

void PlayerClanData::StoreInviteRequest(int clanId)
{
    m_sentInviteRequests.push_back({clanId, ServerTime::GetCurrentTimeInSeconds()});
    SaveInviteRequests();
    ListenForAnswers();
}

void PlayerClanData::ClearInviteRequest(int clanId)
{
    if (!std::erase_if(m_sentInviteRequests, [clanId](const SentInviteRequest& request) { return request.m_clanId == clanId; })) return;
    IsLetIn = true;
    SaveInviteRequests();
}

bool PlayerClanData::HasInviteRequestPending(int clanId) const
{
    return std::ranges::count(m_sentInviteRequests, clanId, &SentInviteRequest::m_clanId) > 0;
}

void PlayerClanData::SetClanInvites(DictReader& reader)
{
    reader.Serialise("invites", m_invites);
    std::erase(m_invites, nullptr);
    m_clanUpdatedEvents(m_playerClanData);
}

void PlayerClanData::SetClanInvite(DictReader& reader)
{
    int playerId = -1;
    reader.Serialise("data", [&playerId](ZT::DictSerialiser& data) { data.Serialise("player_id", playerId); });
    if (playerId < 0) return;
    Invite invite = GetInviteData(playerId);
    if (!invite) m_invites.push_back(invite = std::make_shared<ClanInvite>());
    invite->Serialise(reader);
    m_clanUpdatedEvents(m_playerClanData);
}

PlayerClanData::Invite PlayerClanData::GetInviteData(int playerId) const
{
    const auto invite = std::ranges::find(m_invites, playerId, &ClanInvite::m_playerId);
    return invite == m_invites.end() ? nullptr : *invite;
}

void PlayerClanData::SetClanInviteResponse(int playerId, bool accepted)
{
    const Invite invite = GetInviteData(playerId);
    if (!invite) return;
    invite->m_accepted = accepted;
    invite->m_responseFrom = PlayerData::GetPlayerId();
    m_clanUpdatedEvents(m_playerClanData);
}

// Help with buildings

void PlayerClanData::SetAllClanHelps(DictReader& reader)
{
    reader.Serialise("helps", m_helps);
    std::erase(m_helps, nullptr);
    m_clanHelpUpdated();
}

void PlayerClanData::SetClanHelp(DictReader& reader)
{
    std::string uid;
    reader.Serialise("help_uid", uid);
    Help help = GetHelpData(uid);
    if (!help) m_helps.push_back(help = std::make_shared<ClanHelp>());
    help->Serialise(reader);
    m_clanHelpUpdated();
}

void PlayerClanData::DeleteClanHelp(DictReader& reader)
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

std::vector<PlayerClanData::Help> PlayerClanData::GetPlayerHelps() const
{
    std::vector<Help> helps = m_helps;
    std::erase_if(helps, [player = PlayerData::GetPlayerId()](const Help& help) { return help->m_playerId != player; });
    return helps;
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
