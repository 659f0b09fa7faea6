#include "screens/clan/home/ClanUpsellDialog.h"
#include "engine/core/Describe.h"
#include "foundation/storage/PerPlayerPrefs.h"
#include "player/clan/PlayerClanData.h"
#include "player/PlayerData.h"
#include "report/Analytics.h"
#include "screens/account/PlayerProfileScreen.h"
#include "screens/clan/home/JoinClan.h"
#include "ui/dd/Variables.h"
#include "ui/flow/FEFlowController.h"
#include "ui/screens/FEScreenManager.h"

using engine::Value, ZT::FEScreenManager;

static constexpr const char *COUNTER = "clan_upsell_counter", *PROFILE = "InitialPlayerProfileScreen";

void ClanUpsellDialog::OnTransitionInStarted()
{
    m_clanData = std::exchange(PlayerData::GetClanData()->RecommendedClan, {});
    Get<ZT::Variables>()->SetVariables(m_clanData);
    m_clanId = m_clanData.Contains("clan_id") ? m_clanData["clan_id"].ToInt32() : -1;
    m_titan = m_clanData["titan"].ToInt32();
    m_seenCount = ZT::PerPlayerPrefs::GetInt(COUNTER) + 1;
    ZT::PerPlayerPrefs::SetInt(COUNTER, m_seenCount);
}

void ClanUpsellDialog::LogAnswer(bool joins) const
{
    Analytics::Log("clan_upsell_response",
                   Value::NewObject({{"answer", joins}, {"clan_id", m_clanId}, {"titan", m_titan}, {"prompt_count", m_seenCount}}));
}

void ClanUpsellDialog::OnJoin()
{
    LogAnswer(true);
    if (PlayerData::Instance()->HasSetPlayerName()) return Join();
    FEScreenManager::Instance()->PushScreen(PROFILE);
    FEScreenManager::Instance()->GetComponentOnScreen<PlayerProfileScreen>(PROFILE)->PostSetAction = {this, &ClanUpsellDialog::OnNameSet};
}

void ClanUpsellDialog::OnNameSet()
{
    FEScreenManager::Instance()->GetComponentOnScreen<PlayerProfileScreen>(PROFILE)->PostSetAction = {};
    FEScreenManager::Instance()->RemoveScreen(PROFILE);
    Join();
}

void ClanUpsellDialog::Join()
{
    JoinClan(m_clanId, {this, [] {
                            if (PlayerData::GetClanData()->IsPlayerInClan()) return ZT::SendFlowEvent("ON_JOIN_CLAN", "game");
                            ZT::SendFlowEvent("ON_BACK", "overlay");
                            ZT::SendFlowEvent("ON_BACK"); // there is nothing left to offer
                        }});
}

void ClanUpsellDialog::OnBack()
{
    LogAnswer(false);
    ZT::SendFlowEvent("ON_BACK");
}

const bool ClanUpsellDialog::g_described = engine::Describe<ClanUpsellDialog>("ClanUpsellDialog")
                                               .On<&ClanUpsellDialog::OnTransitionInStarted>("OnTransitionInStarted")
                                               .On<&ClanUpsellDialog::OnJoin>("OnJoin")
                                               .On<&ClanUpsellDialog::OnBack>("OnBack")
                                               .On<&ClanUpsellDialog::OnBack>("OnBackButton")
                                               .Requires<ZT::Variables>();
