#include "screens/mission/MissionFailedTipsDialog.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "mission/MissionController.h"
#include "player/roster/RosterData.h"
#include "screens/campaign/CampaignProgress.h"
#include "screens/crew/heroes/HeroLevelUpScreen.h"
#include "ui/dd/Variables.h"
#include "ui/flow/FEFlowController.h"

void MissionFailedTipsDialog::OnTransitionInStarted()
{
    const MissionController& missions = *MissionController::Instance();
    const auto& mission = missions.CurrentMission;
    const bool isTooWeak = mission && mission->IsTooHardFor(PlayerData::GetRoster()->GetTeamPower(missions.GetTeamId()));
    const int anyHint = engine::World::Current().GetRandom().Range(0, 1000);
    m_dd->SetVariable("hint", isTooWeak ? "TEXT_MissionHintTooWeak" : CampaignProgress::FindHint(mission ? mission->m_id : "", anyHint));
    m_dd->SetVariable("can_level_up", std::ranges::any_of(PlayerData::GetRoster()->GetHeroes(),
                                                          [](const auto& hero) { return HeroLevelUpScreen::CanTeach(*hero); }));
}

void MissionFailedTipsDialog::OnBack() { ZT::SendFlowEvent("ON_BACK"); }
void MissionFailedTipsDialog::OnSummon() { ZT::SendFlowEvent("ON_SUMMON"); }
void MissionFailedTipsDialog::OnLevelUp() { ZT::SendFlowEvent("ON_LEVEL_UP"); }

const bool MissionFailedTipsDialog::g_described = engine::Describe<MissionFailedTipsDialog>("MissionFailedTipsDialog")
                                                      .On<&MissionFailedTipsDialog::OnTransitionInStarted>("OnTransitionInStarted")
                                                      .On<&MissionFailedTipsDialog::OnBack>("OnBack")
                                                      .On<&MissionFailedTipsDialog::OnBack>("OnBackButton")
                                                      .On<&MissionFailedTipsDialog::OnSummon>("OnSummon")
                                                      .On<&MissionFailedTipsDialog::OnLevelUp>("OnLevelUp");
