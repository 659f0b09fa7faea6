#include "screens/clan/home/ClanSettingsScreen.h"
#include "engine/core/Describe.h"
#include "player/clan/PlayerClanData.h"
#include "screens/clan/home/ClanRulesForm.h"
#include "ui/flow/FEFlowController.h"
#include "ui/screens/FEScreenManager.h"

void ClanSettingsScreen::Awake() { m_form = GetBelow<ClanRulesForm>(true); }

void ClanSettingsScreen::OnTransitionInStarted()
{
    const auto clan = PlayerData::GetClanData()->GetPlayerClan();
    if (!clan) return;
    const ClanProfile profile{clan->m_name, clan->m_motto, clan->m_joinCriteria, clan->m_symbol, clan->m_reqTrophies, clan->m_languageCode};
    m_form->ShowWords(profile);
    m_form->ShowChoices(profile);
}

void ClanSettingsScreen::OnSaveClicked()
{
    std::make_shared<ClanSettingsLogic>(m_form->Read())->Submit({this, &ClanSettingsScreen::ClanSettingsCallback});
    ZT::SendFlowEvent("ON_SAVE");
}

void ClanSettingsScreen::ClanSettingsCallback(TransactionLogic& logic)
{
    const auto result = static_cast<ClanSettingsLogic&>(logic).GetResult();
    if (result == ClanSettingsLogic::eResult::SUCCESS) return ZT::SendFlowEvent("ON_SUCCESS");
    StartTask(TellFailure(result));
}

engine::Task ClanSettingsScreen::TellFailure(ClanSettingsLogic::eResult result)
{
    ZT::SendFlowEvent("ON_FAILED");
    co_await engine::Until([] { return !ZT::FEScreenManager::Instance()->IsTransitioning(); });
    TellRefusedWords(result);
}

const bool ClanSettingsScreen::g_described = engine::Describe<ClanSettingsScreen>("ClanSettingsScreen")
                                                 .On<&ClanSettingsScreen::OnTransitionInStarted>("OnTransitionInStarted")
                                                 .On<&ClanSettingsScreen::OnSaveClicked>("OnSaveClicked");
