/*
 * Finds out whether the player still has to be asked about the coming war, and carries out his
 * answer. A graph action sends the event for the question when it is due; the dialog then logs the
 * answer, marks the question as seen in the war data and sends the flow onward. A yes also
 * prepares the defence team and may lead through the help screen first.
 */
#include "screens/clan/war/WarOptIn.h"
#include "engine/core/Describe.h"
#include "engine/graph/GraphAction.h"
#include "gamedata/settings/ClientTweakParams.h"
#include "player/clan/PlayerClanData.h"
#include "player/versus/WarData.h"
#include "player/WhoPlays.h"
#include "report/Analytics.h"
#include "rules/WarClock.h"
#include "screens/crew/team/EditTeamScreen.h"
#include "server/ServerTime.h"
#include "ui/flow/FEFlowController.h"

using engine::Describe, engine::Value;

static WarData& War() { return PlayerData::GetClanData()->GetWarData(); }

void WarOptIn::Log(bool answer, std::string_view source)
{
    Analytics::Log("war_opt_in_response", Value::NewObject({{"answer", answer}, {"source", source}}));
}

bool WarOptIn::ShowHelpOnce()
{
    // Marked as seen before the event goes out, so a second call returns false. True tells the
    // caller that a flow event was sent already.
    if (War().HasSeenWarHelpScreen()) return false;
    War().SetWarHelpScreenSeen();
    ZT::SendFlowEvent("ON_WAR_HELP");
    return true;
}

class ClanWarOptInDialog : public engine::Component {
    void OptIn()
    {
        WarOptIn::Log(true, "OptInDialog");
        War().WarOptInSeen();
        // The edit screen gets its team before either event below moves the flow on.
        EditTeamScreen::Instance()->InitWarDefenceTeam(*War().UpdateAndGetPlayerWarTeam(), true);
        // Just one event is sent: ON_JOIN_WAR is left out when the help was shown.
        if (!WarOptIn::ShowHelpOnce()) ZT::SendFlowEvent("ON_JOIN_WAR");
    }
    void OptOut()
    {
        War().WarOptInSeen();
        WarOptIn::Log(false, "OptInDialog");
        ZT::SendFlowEvent("ON_BACK");
    }
    static const bool g_described;
};
const bool ClanWarOptInDialog::g_described =
    Describe<ClanWarOptInDialog>("ClanWarOptInDialog").On<&ClanWarOptInDialog::OptIn>("OptIn").On<&ClanWarOptInDialog::OptOut>("OptOut");

namespace ZT {

class CheckForWarParticipation : public engine::GraphAction {
    void OnEnter() override
    {
        // The action finishes at once whether or not the question is due; it doesn't wait for an
        // answer.
        if (IsDue()) SendFlowEvent("ON_SHOW_WAR_OPT_IN");
        Finish();
    }
    static bool IsDue()
    {
        constexpr double TOO_LATE = 900; // seconds, to put a team together
        // Clan membership is tested first, so the war's state is only read for a player who has a
        // clan. With matchmaking at second 10000, the question is due up to and including 9100.
        return PlayerData::GetClanData()->IsPlayerInClan() &&
               PlayerData::GetLevel() >= ClientTweakParams::Instance()->m_warUnlockPlayerLevel &&
               War().State() == WarData::eState::PREPARE && !War().HasSetOptInPreference() &&
               ServerTime::GetCurrentTimeInSeconds() <= WarClock::GetMatchmakingTs(War().PlayerWarClan.m_startTs) - TOO_LATE;
    }
    static const bool g_described;
};
const bool CheckForWarParticipation::g_described = Describe<CheckForWarParticipation>("ZT.CheckForWarParticipation");

}
