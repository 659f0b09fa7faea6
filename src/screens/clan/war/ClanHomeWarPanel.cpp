#include "screens/clan/war/ClanHomeWarPanel.h"
#include "engine/core/Describe.h"
#include "foundation/text/Localization.h"
#include "gamedata/clan/WarParams.h"
#include "gamedata/settings/ClientTweakParams.h"
#include "player/clan/PlayerClanData.h"
#include "player/Mailbox.h"
#include "player/roster/RosterData.h"
#include "player/WhoPlays.h"
#include "rules/WarClock.h"
#include "screens/clan/war/ClanWarScreen.h"
#include "screens/clan/war/WarOptIn.h"
#include "screens/crew/team/EditTeamScreen.h"
#include "server/ServerTime.h"
#include "ui/connection/BusyTransactionDialog.h"
#include "ui/dd/Variables.h"
#include "ui/flow/FEFlowController.h"
#include "ui/shared/ConfirmationDialog.h"
#include "ui/widgets/SimpleStateMachine.h"

using engine::Value, ZT::Localization;
using eState = WarData::eState;

static constexpr double HOUR = 3600;

static PlayerClanData& Clan() { return *PlayerData::GetClanData(); }
static WarData& War() { return Clan().GetWarData(); }
static double Now() { return ServerTime::GetCurrentTimeInSeconds(); }

void ClanHomeWarPanel::OnEnable()
{
    if (!PlayerData::Instance()) return;
    War().m_warDataUpdatedEvents.Add(this, &ClanHomeWarPanel::Refresh);
    War().m_warPlayerUpdatedEvents.Add(this, &ClanHomeWarPanel::OnWarPlayerUpdated);
}

void ClanHomeWarPanel::OnDisable()
{
    if (!PlayerData::Instance()) return;
    War().m_warDataUpdatedEvents.Remove(this, &ClanHomeWarPanel::Refresh);
    War().m_warPlayerUpdatedEvents.Remove(this, &ClanHomeWarPanel::OnWarPlayerUpdated);
}

void ClanHomeWarPanel::OnWarPlayerUpdated(const WarData::WarPlayer& player)
{
    if (player.m_playerId == PlayerData::GetPlayerId()) Refresh();
}

void ClanHomeWarPanel::RefreshIfActive()
{
    if (Owner().IsActive()) Refresh();
}

std::string ClanHomeWarPanel::GetPip() const { return WarBreadcrumbWidget::GetState(); }

void ClanHomeWarPanel::Init()
{
    Refresh();
    WarOptIn::ShowHelpOnce();
}

// Where it stands

void ClanHomeWarPanel::Refresh()
{
    ZT::Variables& dd = *Get<ZT::Variables>();
    const bool isInWar = War().IsPlayerInWar();
    ShowEntry();
    ShowChest();
    dd.SetVariable("is_opted_in", isInWar);
    dd.SetVariable("show_fuel", War().State() == eState::ACTIVE && isInWar);
    dd.SetVariable("state", War().State()); // last: it decides what is seen
    if (War().State() == eState::INACTIVE) return;

    const double start = War().PlayerWarClan.m_startTs;
    ShowTeam();
    ShowSides();
    dd.SetVariable("has_opponent", War().HasOpponent());
    dd.SetVariable("start_ts", start);
    dd.SetVariable("matchmaking_ts", WarClock::GetMatchmakingTs(start));
    dd.SetVariable("finish_ts", WarClock::GetEndTs(start));
    dd.SetVariable("is_in_war", isInWar);
    dd.SetVariable("result", War().Result());
    RefreshWarFuel();
    if (PlayerData::GetMailbox()->HasMail("war")) ZT::SendFlowEvent("ON_CHECK_WAR_MAIL");
}

// What it takes to be let in. After a war the clan's titan is of no interest for a while.
void ClanHomeWarPanel::ShowEntry()
{
    const WarParams& params = *WarParams::Instance();
    const eState state = War().State();
    const int level = PlayerData::GetLevel(), unlock = ClientTweakParams::Instance()->m_warUnlockPlayerLevel;
    const auto clan = Clan().GetPlayerClan();
    const bool isStrong = clan && int(std::floor(clan->m_titanDifficulty)) >= params.m_minimumKingpinLevel;
    const double shownAgain = War().PlayerWarClan.EndTs() + double(params.m_delayFinishedKPEntryHours) * HOUR;
    ZT::Variables& dd = *Get<ZT::Variables>();
    dd.SetVariable("is_at_level", level < unlock); // closed for him
    dd.SetVariable("player_level", level + 1);
    dd.SetVariable("player_level_unlock", unlock + 1);
    dd.SetVariable("min_kp_entry_level", params.m_minimumKingpinLevel);
    dd.SetVariable("is_at_kp_level", isStrong || (state != eState::INACTIVE && state != eState::FINISHED));
    dd.SetVariable("show_kp_entry_level", state == eState::INACTIVE || (state == eState::FINISHED && Now() >= shownAgain));
}

void ClanHomeWarPanel::ShowChest()
{
    constexpr int WHILE_ONE_WAITS = 25;
    const int target = WarParams::Instance()->m_targetChestPoints, filled = War().PlayerWarClan.m_chestPoints;
    const bool isWaiting = Clan().HasWarChest();
    const int points = isWaiting ? WHILE_ONE_WAITS : filled < target ? filled : 0;
    ZT::Variables& dd = *Get<ZT::Variables>();
    dd.SetVariable("chest_points", points);
    dd.SetVariable("chest_target", target);
    dd.SetVariable("chest_percent", target > 0 ? float(points) / float(target) : 0.f);
    dd.SetVariable("has_chest_rewards", isWaiting);
    dd.SetVariable("share_text", War().m_playerChestPoints > 0 ? "TEXT_War_YourPart" : "TEXT_War_NoPart");
    dd.SetVariable("chest_participation", points == 0 ? 1.f : std::clamp(float(War().m_playerChestPoints) / float(points), 0.f, 1.f));
}

void ClanHomeWarPanel::ShowTeam()
{
    const RosterData& roster = *PlayerData::GetRoster();
    const Value heroes = Value::NewList(), cars = Value::NewList();
    const auto player = War().GetLocalWarPlayer();
    m_team = player ? War().UpdateAndGetPlayerWarTeam() : std::make_shared<WarData::Team>("war_defence");
    if (player) {
        for (const std::string& uid : m_team->m_heroes) heroes.Add(Value(roster.GetHero(uid)));
        for (const std::string& uid : m_team->m_cars) cars.Add(Value(roster.GetCar(uid)));
    }
    ZT::Variables& dd = *Get<ZT::Variables>();
    dd.SetVariable("team", heroes);
    dd.SetVariable("cars", cars);
    dd.SetVariable("respawn_ts", player && player->m_isDead ? player->m_stateTs : 0);
    dd.SetVariable("has_full_team", !player || !std::ranges::count(player->m_team, nullptr));
}

void ClanHomeWarPanel::ShowClans(ZT::Variables& dd)
{
    const WarData::WarClan &own = War().PlayerWarClan, &opponent = War().OpponentWarClan;
    dd.SetVariable("clan_name", own.m_name);
    dd.SetVariable("opponent_name", opponent.m_name);
    dd.SetVariable("clan_symbol", own.m_symbol);
    dd.SetVariable("opponent_symbol", opponent.m_symbol);
}

void ClanHomeWarPanel::ShowSides()
{
    const eState state = War().State();
    if (state != eState::ACTIVE && state != eState::PROCESSING && state != eState::FINISHED && !War().HasOpponent()) return;
    const WarData::WarClan &own = War().PlayerWarClan, &opponent = War().OpponentWarClan;
    ZT::Variables& dd = *Get<ZT::Variables>();
    ShowClans(dd);
    dd.SetVariable("clan_score", own.GetScore());
    dd.SetVariable("opponent_score", opponent.GetScore());
    dd.SetVariable("score_percent", WarData::GetScoreShare(own.GetScore(), opponent.GetScore()));
}

void ClanHomeWarPanel::RefreshWarFuel()
{
    m_fuelRefreshTime = 0;
    if (const auto player = War().GetLocalWarPlayer())
        Get<ZT::Variables>()->SetVariable("war_fuel", War().PlayerWarClan.GetMaxFuel(m_fuelRefreshTime) - player->m_numAttacks);
}

void ClanHomeWarPanel::Update()
{
    if (m_fuelRefreshTime != 0 && Now() > m_fuelRefreshTime) RefreshWarFuel();
}

// Ways on

void ClanHomeWarPanel::OnPlayerOptedIn()
{
    WarOptIn::Log(true, "ClanHomeWarPanel");
    const int level = PlayerData::GetLevel(), unlock = ClientTweakParams::Instance()->m_warUnlockPlayerLevel;
    if (level < unlock)
        return ConfirmationDialog::Instance()->Tell(Localization::Format("TEXT_WarLockedByPlayerLevelTitle", unlock + 1),
                                                    Localization::Format("TEXT_WarLockedByPlayerLevel", unlock + 1, level + 1));
    if (War().State() != eState::PREPARE) return;
    War().WarOptInSeen();
    m_team = War().UpdateAndGetPlayerWarTeam();
    EditTeamScreen::Instance()->InitWarDefenceTeam(*m_team, true);
    ZT::SendFlowEvent("ON_EDIT_WAR_TEAM");
}

void ClanHomeWarPanel::OnPlayerOptedOut()
{
    WarOptIn::Log(false, "ClanHomeWarPanel");
    War().ChangeWarOptIn(false);
    Refresh();
}

void ClanHomeWarPanel::OnEditTeam()
{
    if (War().State() != eState::PREPARE) return;
    EditTeamScreen::Instance()->InitWarDefenceTeam(*m_team, false);
    ZT::SendFlowEvent("ON_EDIT_WAR_TEAM");
}

void ClanHomeWarPanel::OnAttack()
{
    BusyTransactionDialog::ShowUntilAllComplete([](TransactionLogic*) {
        ClanWarScreen::Instance()->ResetScrollZoom();
        ZT::SendFlowEvent("ON_WAR");
    });
}

void ClanHomeWarPanel::OnLeaderboard() { ZT::SendFlowEvent("ON_WAR_LEADERBOARD"); }
void ClanHomeWarPanel::OnCollectChestRewards() { ZT::SendFlowEvent("ON_COLLECT_WAR_CHEST"); }

const bool ClanHomeWarPanel::g_described = engine::Describe<ClanHomeWarPanel>("ClanHomeWarPanel")
                                               .On<&ClanHomeWarPanel::OnPlayerOptedIn>("OnPlayerOptedIn")
                                               .On<&ClanHomeWarPanel::OnPlayerOptedOut>("OnPlayerOptedOut")
                                               .On<&ClanHomeWarPanel::OnEditTeam>("OnEditTeam")
                                               .On<&ClanHomeWarPanel::OnAttack>("OnAttack")
                                               .On<&ClanHomeWarPanel::OnLeaderboard>("OnLeaderboard")
                                               .On<&ClanHomeWarPanel::OnCollectChestRewards>("OnCollectChestRewards")
                                               .Requires<ZT::Variables>();

// What waits

const char* WarBreadcrumbWidget::GetState()
{
    if (!Clan().IsPlayerInClan()) return "INACTIVE";
    if (Clan().HasWarChest()) return "CHEST";
    return War().State() == eState::ACTIVE && War().IsPlayerInWar() && War().GetPlayerFuel() > 0 ? "FUEL" : "INACTIVE";
}

void WarBreadcrumbWidget::OnEnable()
{
    if (PlayerData::Instance()) Get<ZT::SimpleStateMachine>()->SetState(GetState());
}

const bool WarBreadcrumbWidget::g_described =
    engine::Describe<WarBreadcrumbWidget>("WarBreadcrumbWidget").Requires<ZT::SimpleStateMachine>();
