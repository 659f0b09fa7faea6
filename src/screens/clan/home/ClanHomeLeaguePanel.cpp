#include "screens/clan/home/ClanHomeLeaguePanel.h"
#include "engine/core/Describe.h"
#include "player/Mailbox.h"
#include "player/WhoPlays.h"
#include "server/GenericServerTransactionLogic.h"
#include "server/ServerTimeWait.h"
#include "server/ServerTransactionController.h"
#include "ui/dd/Variables.h"
#include "ui/flow/FEFlowController.h"

using engine::Value;

static PlayerClanData& Clan() { return *PlayerData::GetClanData(); }

void ClanHomeLeaguePanel::OnEnable()
{
    if (PlayerData::Instance()) Clan().m_leagueUpdatedEvents.Add(this, &ClanHomeLeaguePanel::OnLeagueUpdated);
}

void ClanHomeLeaguePanel::OnDisable()
{
    if (PlayerData::Instance()) Clan().m_leagueUpdatedEvents.Remove(this, &ClanHomeLeaguePanel::OnLeagueUpdated);
}

void ClanHomeLeaguePanel::RefreshIfActive()
{
    if (Owner().IsActive()) Refresh();
}

void ClanHomeLeaguePanel::Refresh()
{
    constexpr const char* REQUEST = "getClanLeagueData";
    const auto screen = ClanHomeScreen::Instance();
    screen->Stop(m_stateWait);
    if (!Clan().IsPlayerInClan()) return;
    const bool isKnown = Clan().LeagueData().IsValid();
    Get<ZT::Variables>()->SetVariable("busy", !isKnown);
    if (isKnown) {
        ShowLeague();
        screen->StartTask(m_stateWait, FollowSeason());
        if (!PlayerData::GetMailbox()->GetMail("clan_season", false).empty()) ZT::SendFlowEvent("ON_CHECK_SEASON_MAIL");
    } else if (!ServerTransactionController::Instance()->IsWaitingForResponse(REQUEST)) {
        const auto request = std::make_shared<GenericServerTransactionLogic>(REQUEST);
        request->AddData("clan_id", Clan().GetClanId());
        request->Submit(); // the news come by push
    }
}

void ClanHomeLeaguePanel::ShowLeague()
{
    const Value league = Clan().LeagueData().m_data.Copy();
    for (const Value& clan : league["clans"].Items())
        if (clan.IsObject()) clan.Set("is_player", clan["clan_id"].AsInt() == Clan().GetClanId());
    Get<ZT::Variables>()->SetVariables(league);
}

engine::Task ClanHomeLeaguePanel::FollowSeason()
{
    const auto dd = Get<ZT::Variables>();
    const auto isRunning = [](double finish) { return finish >= 0 && ServerTime::GetCurrentTimeInSeconds() < finish; };
    while (isRunning(Clan().LeagueData().m_finishTime)) {
        dd->SetVariable("state", "ACTIVE");
        co_await ServerTimeAfter(Clan().LeagueData().m_finishTime + 1);
        if (!Clan().IsPlayerInClan()) co_return;
    }
    dd->SetVariable("state", "PROCESSING");
}

const bool ClanHomeLeaguePanel::g_described = engine::Describe<ClanHomeLeaguePanel>("ClanHomeLeaguePanel").Requires<ZT::Variables>();
