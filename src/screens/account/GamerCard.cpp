#include "screens/account/GamerCard.h"
#include "engine/core/Describe.h"
#include "foundation/Debug.h"
#include "foundation/serialiser/DictReader.h"
#include "foundation/text/Localization.h"
#include "foundation/text/TimeString.h"
#include "gamedata/clan/WarParams.h"
#include "player/clan/PlayerClanData.h"
#include "player/versus/WarData.h"
#include "requests/ClanRequests.h"
#include "server/buckets/ServerDataBucketController.h"
#include "server/GenericServerTransactionLogic.h"
#include "server/ServerTime.h"
#include "ui/connection/BusyTransactionDialog.h"
#include "ui/dd/Variables.h"
#include "ui/shared/ConfirmationDialog.h"

using engine::Value, ZT::Localization;

static std::string ProfileOf(int playerId) { return fmt::format("profile_info.{}", playerId); }

static ServerDataBucketController::Bucket FindProfile(int playerId)
{
    const auto buckets = ServerDataBucketController::Instance();
    return buckets ? buckets->GetBucket(ProfileOf(playerId)) : nullptr;
}

void GamerCard::Init(int playerId, const std::string& playerName, int avatarId, int level)
{
    m_warPlayer = nullptr;
    m_playerId = playerId;
    m_playerName = playerName;
    m_avatarId = avatarId;
    m_level = level;
    Fill();
}

void GamerCard::Init(WarData::WarPlayerPtr warPlayer)
{
    m_warPlayer = std::move(warPlayer);
    m_playerId = m_warPlayer->m_playerId;
    m_playerName = m_warPlayer->m_name;
    m_avatarId = m_warPlayer->m_avatar;
    m_level = m_warPlayer->m_level;
    Fill();
}

void GamerCard::Fill()
{
    m_dd->SetVariable("player_name", m_playerName);
    m_dd->SetVariable("avatar_id", m_avatarId);
    m_dd->SetVariable("level", m_level);
    for (const char* count : {"enemies_killed", "heroes_killed", "raids_won", "missions_lifetime"}) m_dd->SetVariable(count, "-");
    for (const char* text : {"last_active", "clan_role"}) m_dd->SetVariable(text, "");
    for (const char* list : {"team", "cars"}) m_dd->SetVariable(list, Value::NewList());
    m_dd->SetVariable("team_power", 0);
    const bool isWarBot = m_warPlayer && m_playerId < 1;
    m_dd->SetVariable("is_war_bot", isWarBot);
    ShowWarTeam();
    if (isWarBot) return m_dd->SetVariable("state", "READY");

    const auto profile = FindProfile(m_playerId);
    if (profile && profile->IsDataValid()) return ShowProfile();
    m_dd->SetVariable("state", "BUSY");
    const auto request = std::make_shared<GenericServerTransactionLogic>("getGamerCard");
    request->AddData("profile_id", m_playerId);
    request->Submit({this, [this, asked = m_playerId](TransactionLogic&) {
                         if (asked == m_playerId) ShowProfile(); // else the card shows somebody else by now
                     }});
}

void GamerCard::ShowWarTeam()
{
    m_dd->SetVariable("is_war_team", bool(m_warPlayer));
    if (m_warPlayer) {
        int points = 0, pointsForWin = 0;
        for (const auto& hero : m_warPlayer->m_team) {
            if (!hero) continue;
            const int winShare = int(std::floor(WarParams::Instance()->m_pointsPercentageForWin * float(hero->m_maxPoints)));
            points += std::max(0, hero->m_points - winShare);
            pointsForWin += std::min(hero->m_points, winShare);
        }
        m_dd->SetVariable("team", Value::NewList(m_warPlayer->m_team));
        m_dd->SetVariable("cars", Value::NewList(m_warPlayer->m_cars));
        m_dd->SetVariable("team_power", m_warPlayer->GetTeamPower());
        m_dd->SetVariable("clan_id", 1);
        m_dd->SetVariable("available_points", points);
        m_dd->SetVariable("available_points_for_win", pointsForWin);
    }
    SetRights(false, false, false);
}

template <class Record> static int PowerOf(const Value& records)
{
    int power = 0;
    for (const Value& data : records.Items()) {
        if (!data.Contains("d")) continue; // an empty place
        Record record;
        ZT::DictReader reader(data);
        record.Serialise(reader);
        power += record.GetPower();
    }
    return power;
}

static std::string DescribeLastActive(double seconds)
{
    if (seconds < 60) return Localization::Get("TEXT_now");
    return ZT::TimeString::FormatSecondsAsTime(std::nearbyint(seconds / 60) * 60);
}

void GamerCard::ShowProfile()
{
    m_dd->SetVariable("state", "READY");
    const auto profile = FindProfile(m_playerId);
    if (!profile || !profile->HasData()) return;
    m_dd->SetVariables(profile->GetData());
    ShowWarTeam();
    if (!m_warPlayer)
        m_dd->SetVariable("team_power",
                          PowerOf<RosterData::Hero>(profile->GetObject("team")) + PowerOf<RosterData::Car>(profile->GetObject("cars")));
    if (profile->ContainsKey("last_active"))
        m_dd->SetVariable("last_active", DescribeLastActive(ServerTime::GetCurrentTimeInSeconds() - profile->GetDouble("last_active")));
    if (profile->GetInt("clan_id", 0) > 0) ShowClan(*profile);
}

void GamerCard::ShowClan(const ServerDataBucket& profile)
{
    m_role = ClanMember::eRole(std::clamp(profile.GetInt("clan_role", 0), 0, int(ClanMember::eRole::OWNER)));
    m_dd->SetVariable("clan_role", "TEXT_ClanRole_" + engine::EnumText(m_role));
    const PlayerClanData& clan = *PlayerData::GetClanData();
    if (!clan.IsPlayerInClan() || clan.GetClanId() != profile.GetInt("clan_id")) return;
    const auto own = clan.GetOwnRole();
    SetRights(ClanMember::CanKick(own, m_role), ClanMember::CanDemote(own, m_role), ClanMember::CanPromote(own, m_role));
}

void GamerCard::SetRights(bool canKick, bool canDemote, bool canPromote)
{
    m_dd->SetVariable("clan_can_kick", canKick);
    m_dd->SetVariable("clan_can_demote", canDemote);
    m_dd->SetVariable("clan_can_promote", canPromote);
}

// What a clan's leaders do

void GamerCard::Change(std::shared_ptr<TransactionLogic> request)
{
    if (const auto profile = FindProfile(m_playerId)) profile->Clear();
    request->Submit();
    BusyTransactionDialog::Show(request, {this, [this, changed = m_playerId](TransactionLogic*) {
                                              if (changed == m_playerId) Fill();
                                          }});
}

void GamerCard::OnKickPlayer()
{
    m_warPlayer = nullptr;
    Change(std::make_shared<KickPlayerFromClanLogic>(m_playerId, ""));
}

void GamerCard::OnDemotePlayer() { Change(std::make_shared<DemotePlayerInClanLogic>(m_playerId)); }
void GamerCard::Promote() { Change(std::make_shared<PromotePlayerInClanLogic>(m_playerId)); }

void GamerCard::OnPromotePlayer()
{
    if (m_role != ClanMember::eRole::LEADER) return Promote();
    const auto answer = [this](bool yes) {
        if (yes) Promote();
    };
    ConfirmationDialog::Instance()->Ask("TEXT_PromoteToOwnerTitle", Localization::Format("TEXT_PromoteToOwnerMessage", m_playerName),
                                        "TEXT_Yes", "TEXT_No", "overlay", {this, answer});
}

const bool GamerCard::g_described = engine::Describe<GamerCard>("GamerCard")
                                        .On<&GamerCard::OnKickPlayer>("OnKickPlayer")
                                        .On<&GamerCard::OnDemotePlayer>("OnDemotePlayer")
                                        .On<&GamerCard::OnPromotePlayer>("OnPromotePlayer")
                                        .Requires<ZT::Variables>();

void OpenGamerCard::OnOpenGamerCard()
{
    const ZT::Variables& shown = *GetAbove<ZT::Variables>();
    const int id = shown.GetInt(m_playerIdVariable, -1);
    if (id > 0)
        GamerCard::OpenOn("overlay", id, shown.GetString(m_nameVariable, ""), shown.GetInt(m_avatarVariable, -1),
                          shown.GetInt(m_levelVariable, 0));
    else if (const auto player = PlayerData::GetClanData()->GetWarData().FindWarPlayer(id))
        GamerCard::OpenOn("overlay", player);
    else
        Debug::LogErrorFormat("Trying to open gamercard with bad player ID: {}", id);
}

const bool OpenGamerCard::g_described = engine::Describe<OpenGamerCard>("OpenGamerCard")
                                            .Set<&OpenGamerCard::m_playerIdVariable>("id")
                                            .Set<&OpenGamerCard::m_nameVariable>("name")
                                            .Set<&OpenGamerCard::m_avatarVariable>("avatar")
                                            .Set<&OpenGamerCard::m_levelVariable>("level")
                                            .On<&OpenGamerCard::OnOpenGamerCard>("OnOpenGamerCard");
