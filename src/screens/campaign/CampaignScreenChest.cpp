// The star chests of a district: one after the other, each for more of its stars.
#include "foundation/maths/MathUtils.h"
#include "foundation/text/Localization.h"
#include "player/PlayerProgress.h"
#include "requests/MissionRequests.h"
#include "screens/campaign/CampaignProgress.h"
#include "screens/campaign/CampaignScreen.h"
#include "ui/connection/BusyTransactionDialog.h"
#include "ui/dd/Variables.h"
#include "ui/flow/FEFlowController.h"
#include "ui/shared/ConfirmationDialog.h"

// Works out which star chest of the district comes next and lets the player collect it. The widget
// is filled from the chest level in the player's progress and from the star totals that the layout
// of the district adds up, so those totals must be complete first. The state stored here then
// decides what collecting does: explain, send a request, or nothing once every chest is taken.
void CampaignScreen::UpdateStarChestWidget(const MissionParams::DistrictStarChests& starChestDef)
{
    const int level = PlayerData::GetProgress()->GetStarChestLevel(m_districtIndex);
    const auto& chests = starChestDef.m_chests;
    if (level >= int(chests.size())) {
        m_chestState = eChestState::Complete;
        m_chestWidget->SetVariable("index", "");
    } else {
        // The level indexes the first chest not yet collected. With chests at 5 and 12 stars,
        // level 1 and 8 stars, the text is 8/12 and the bar runs from 5 to 12.
        const int needed = chests[size_t(level)].m_stars, previous = level > 0 ? chests[size_t(level) - 1].m_stars : 0;
        m_chestState = m_currentStars >= needed ? eChestState::ReadyToCollect : eChestState::InProgress;
        m_chestWidget->SetVariable("criteria", fmt::format("{}/{}", m_currentStars, needed));
        m_chestWidget->SetVariable("progress", ZT::MathUtils::InverseLerp(float(previous), float(needed), float(m_currentStars)));
    }
    m_chestWidget->SetVariable("global_criteria", fmt::format("{}/{}", m_currentStars, m_maxStars));
    m_chestWidget->SetVariable("stars", level);
    m_chestWidget->SetVariable("state", m_chestState);
}

void CampaignScreen::CollectStarChest()
{
    if (m_chestState == eChestState::InProgress) {
        ConfirmationDialog::Instance()->Tell("TEXT_StarChestLocked", "TEXT_CollectMoreStarsToUnlockChest");
    } else if (m_chestState == eChestState::ReadyToCollect) {
        // The leading colons pick the request class: the bare name would mean this method.
        const auto request = std::make_shared<::CollectStarChest>(m_districtIndex);
        request->Submit();
        BusyTransactionDialog::Show(request, {this, &CampaignScreen::CollectStarChestFinished});
        UpdateStarChestWidget(*CampaignProgress::GetStarChests(m_districtIndex));
    }
}

void CampaignScreen::CollectStarChestFinished(TransactionLogic*) { ZT::SendFlowEvent("ON_CHECK_MAIL"); }
