#include "player/clan/PlayerClanData.h"
#include "engine/core/World.h"
#include "foundation/serialiser/DictReader.h"
#include "gamedata/clan/ClanBuffParams.h"
#include "player/clan/ClanChat.h"
#include "player/PlayerData.h"
#include "player/PlayerResources.h"
#include "player/versus/WarData.h"
#include "player/Whereabouts.h"
#include "report/Analytics.h"
#include "server/GenericServerTransactionLogic.h"
#include "server/ServerTime.h"

using ZT::DictReader;

static double Now() { return ServerTime::GetCurrentTimeInSeconds(); }
static double RealTime() { return engine::World::Current().GetClock().RealTime(); }

PlayerClanData::PlayerClanData() : m_warData(std::make_unique<WarData>())
{
    Handle("setClanMemberData", &PlayerClanData::SetClanMemberData);
    Handle("setClanData", &PlayerClanData::SetClanData);
    Handle("setClanOutOfDate", &PlayerClanData::SetClanOutOfDate);
    Handle("refreshClanData", &PlayerClanData::RefreshClanData);
    Handle("setClanInvites", &PlayerClanData::SetClanInvites);
    Handle("setClanInvite", &PlayerClanData::SetClanInvite);
    Handle("setAllClanHelps", &PlayerClanData::SetAllClanHelps);
    Handle("setClanHelp", &PlayerClanData::SetClanHelp);
    Handle("deleteClanHelp", &PlayerClanData::DeleteClanHelp);
    Handle("setTitanData", &PlayerClanData::SetTitanData);
    Handle("addTitanAttack", &PlayerClanData::AddTitanAttack);
    Handle("setClanBuffs", &PlayerClanData::SetClanBuffs);
    Handle("updateClanBuff", &PlayerClanData::UpdateClanBuff);
    Handle("updatePlayerBuffData", &PlayerClanData::UpdatePlayerBuffData);
    Handle("setRecommendedClan", &PlayerClanData::SetRecommendedClan);
    Handle("setClanLeagueData", &PlayerClanData::SetClanLeagueData);
    Handle("invalidateClanLeagueData", &PlayerClanData::InvalidateClanLeagueData);
    m_warData->Init();
    PlayerData::Instance()->m_playerDetailsUpdatedEvent.Add(this, &PlayerClanData::RefreshPlayerClanMember);
}

PlayerClanData::~PlayerClanData() = default;

void PlayerClanData::Destroy()
{
    m_warData->Destroy();
    PlayerModel::Destroy();
}

void PlayerClanData::Login(int)
{
    LoadInviteRequests();
    m_warData->Login();
}

// The server is asked again when what is known of the clan has grown old, or its titan should have come or gone by now.
bool PlayerClanData::IsUpdateRequired() const
{
    constexpr double LATE = 30; // seconds
    if (Whereabouts::Current().IsInMission()) return false;
    if (!m_playerClanData->IsUpToDate()) return true;
    switch (m_titanData.m_state) {
    case TitanData::eState::ACTIVE: return Now() > m_titanData.m_finishTS + LATE;
    case TitanData::eState::WAIT: return Now() > m_titanData.m_nextTS + LATE;
    default: return false;
    }
}

void PlayerClanData::Update()
{
    constexpr double CHECK_INTERVAL = 30; // seconds
    if (!IsPlayerInClan()) return;
    m_warData->Update();
    if (RealTime() - m_lastUpdateCheckTime < CHECK_INTERVAL) return;
    m_lastUpdateCheckTime = RealTime();
    if (IsUpdateRequired()) RefreshClanData();
}

void PlayerClanData::RefreshClanData() { std::make_shared<GenericServerTransactionLogic>("getPlayerClanData")->Submit(); }

void PlayerClanData::SetClanOutOfDate()
{
    if (m_playerClanData) m_playerClanData->SetOutOfDate();
}

// Who is in it

static int ReadClanId(DictReader& reader)
{
    int id = -1;
    reader.Serialise("clan_id", id);
    return id;
}

PlayerClanData::ClanPtr PlayerClanData::TryGetClanData(int clanId) const
{
    const auto found = m_clanDatas.find(clanId);
    return found == m_clanDatas.end() ? nullptr : found->second;
}

void PlayerClanData::SetClanData(DictReader& reader)
{
    ClanPtr& clan = m_clanDatas[ReadClanId(reader)];
    if (!clan) clan = std::make_shared<ClanData>();
    clan->Serialise(reader);
    m_clanUpdatedEvents(clan);
    m_clanHelpUpdated();
}

// A clan that the server hasn't told of counts as none.
void PlayerClanData::SetClanMemberData(DictReader& reader)
{
    const int clanId = ReadClanId(reader);
    int playerId = -1;
    reader.Serialise("player_id", playerId);
    const ClanPtr clan = clanId > 0 ? TryGetClanData(clanId) : nullptr;
    if (clan) clan->UpdateMember(playerId, reader);
    if (playerId != PlayerData::GetPlayerId()) return;
    const bool isThrownOut = m_playerClanData && !clan;
    m_playerClanData = clan;
    m_warData->PlayerWarClan.m_clanId = clanId;
    if (isThrownOut) ClanChat::Current().LeaveClanChat();
    m_playerUpdatedEvents();
    if (clan) ClearInviteRequest(clanId);
    if (clan) ClanChat::Current().JoinClanChatRoom();
    Analytics::DoUserUpdate();
}

void PlayerClanData::LeaveClan()
{
    m_playerClanData = nullptr;
    ClanChat::Current().LeaveClanChat();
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
bool PlayerClanData::IsOwner() const { return m_playerClanData && GetOwnerId() == PlayerData::GetPlayerId(); }

void PlayerClanData::RefreshPlayerClanMember()
{
    const auto own = FindPlayerData(PlayerData::GetPlayerId());
    if (!own) return;
    own->m_name = PlayerData::Instance()->GetPlayerName();
    own->m_avatar = PlayerData::GetAvatarId();
    own->m_level = PlayerData::GetLevel();
}

void PlayerClanData::SetRecommendedClan(DictReader& reader) { RecommendedClan = reader.GetHashtable(); }

// Buffs

void PlayerClanData::SetClanBuffs(DictReader& reader)
{
    const ClanPtr clan = TryGetClanData(ReadClanId(reader));
    if (!clan) return;
    clan->SerialiseBuffs(reader);
    m_clanUpdatedEvents(clan);
}

void PlayerClanData::UpdateClanBuff(DictReader& reader)
{
    const ClanPtr clan = TryGetClanData(ReadClanId(reader));
    if (!clan) return;
    clan->UpdateBuff(reader);
    m_clanUpdatedEvents(clan);
}

void PlayerClanData::UpdatePlayerBuffData(DictReader& reader)
{
    PlayerBuffData.Serialise(reader);
    m_clanUpdatedEvents(m_playerClanData);
}

bool PlayerClanData::AreBuffsDisabled(double& enableTime) const
{
    const auto own = FindPlayerData(PlayerData::GetPlayerId());
    enableTime = own ? own->m_joinTs + ClanBuffParams::Instance()->m_clanJoinNoBuffTime : 0;
    return own && Now() < enableTime;
}

bool PlayerClanData::IsBuffEffectActive(eClanBuffCategory category, eClanBuffType buffType) const
{
    double enableTime = 0;
    const ClanBuff* buff = m_playerClanData && !AreBuffsDisabled(enableTime) ? m_playerClanData->GetBuff(category) : nullptr;
    return buff && buff->IsEffectActive(buffType);
}

double PlayerClanData::GetBuffEffectExpireTime(eClanBuffCategory category, eClanBuffType buffType) const
{
    const ClanBuff* buff = m_playerClanData ? m_playerClanData->GetBuff(category) : nullptr;
    return buff ? buff->GetEffectExpireTime(buffType) : 0;
}

int PlayerClanData::GetBuffTitanFuel(float& waitTime) const
{
    constexpr float DAY = 86'400;
    waitTime = 0;
    if (!IsBuffEffectActive(eClanBuffCategory::titan, eClanBuffType::titan_fuel_bonus)) return 0;
    return PlayerResources::GetFuel(PlayerBuffData.TitanFuel(), 1, DAY, waitTime);
}

void PlayerClanData::_DonateToBuff(eClanBuffCategory category, bool isSmallToken)
{
    if (!m_playerClanData) return;
    m_playerClanData->_DonateToBuff(category, isSmallToken);
    m_clanUpdatedEvents(m_playerClanData);
}

// The league. News of a part of it doesn't make the rest newer.

bool PlayerClanData::ClanLeagueData::IsValid() const
{
    constexpr double COUNTS_FOR = 300; // seconds
    return m_updatedTime >= 0 && RealTime() - m_updatedTime < COUNTS_FOR;
}

void PlayerClanData::ClanLeagueData::Serialise(DictReader& reader)
{
    reader.Serialise("finish_time", m_finishTime);
    reader.Serialise("player_clan", [this](ZT::DictSerialiser& clan) { clan.Serialise("titan_points", m_titanPoints); });
    bool isFull = true;
    reader.Serialise("full_update", isFull);
    if (isFull) m_updatedTime = RealTime(), m_data = reader.GetHashtable();
    m_data.Set("finish_time", m_finishTime);
}

void PlayerClanData::SetClanLeagueData(DictReader& reader)
{
    m_leagueData.Serialise(reader);
    m_leagueUpdatedEvents(m_leagueData);
}

// The titan

void PlayerClanData::SetTitanData(DictReader& reader)
{
    m_titanData.Serialise(reader);
    m_titanUpdatedEvents();
}

void PlayerClanData::AddTitanAttack(DictReader& reader)
{
    m_titanData.AddAttack(reader);
    m_titanUpdatedEvents();
}

bool PlayerClanData::HasTitanChest() const { return PlayerData::GetMailbox()->HasMail("titan_chest"); }
bool PlayerClanData::HasWarChest() const { return PlayerData::GetMailbox()->HasMail("war_chest"); }
