/*
 * Shows the ban message held in the player data when the screen is enabled, and opens the support
 * conversation on a click, logging both.
 */
#include "screens/connection/BannedClientScreen.h"
#include "engine/core/Describe.h"
#include "platform/support/OrvaneSupport.h"
#include "player/PlayerData.h"
#include "report/Analytics.h"
#include "ui/dd/Variables.h"

void BannedClientScreen::OnEnable()
{
    Get<ZT::Variables>()->SetVariable("message", PlayerData::Instance()->BannedMessage);
    // Read before the first Log, which sends it; the later "support" entry carries the same id.
    m_bannedPlayerId = PlayerData::GetPlayerIdSafe();
    Log("login");
}

void BannedClientScreen::OnClick()
{
    Log("support");
    OrvaneSupport::Get()->ShowConversation();
}

void BannedClientScreen::Log(std::string_view action) const
{
    Analytics::Log("banned_client", engine::Value::NewObject({{"action", action}, {"banned_player_id", m_bannedPlayerId}}));
}

const bool BannedClientScreen::g_described =
    engine::Describe<BannedClientScreen>("BannedClientScreen").On<&BannedClientScreen::OnClick>("OnClick");
