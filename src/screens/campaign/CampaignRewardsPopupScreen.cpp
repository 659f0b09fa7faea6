#include "screens/campaign/CampaignRewardsPopupScreen.h"
#include "engine/core/Describe.h"
#include "mission/MissionController.h"
#include "screens/campaign/CampaignRewardWidget.h"

void CampaignRewardsPopupScreen::OnTransitionInStarted()
{
    GetBelow<CampaignRewardWidget>(true)->Init(MissionController::Instance()->CurrentCampaignMission());
}

const bool CampaignRewardsPopupScreen::g_described = engine::Describe<CampaignRewardsPopupScreen>("CampaignRewardsPopupScreen")
                                                         .On<&CampaignRewardsPopupScreen::OnTransitionInStarted>("OnTransitionInStarted");
