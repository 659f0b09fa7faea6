/*
 * Works out from the highest plot number in an area which stronghold level opens it, and shows
 * that level. Init has to run first: it finds the level and subscribes UpdateLevel to the base's
 * updates, which hides the object when the level is reached. An object that is already inactive is
 * left alone by Init.
 */
#include "screens/base/LockedBaseAreaWidget.h"
#include "engine/core/Describe.h"
#include "engine/ui/widgets/Notice.h"
#include "foundation/text/Localization.h"
#include "gamedata/base/BaseParams.h"
#include "player/base/BaseData.h"
#include "player/PlayerTutorial.h"
#include "player/WhoPlays.h"
#include "screens/base/BuildingPlotWidget.h"
#include "ui/dd/Variables.h"

void LockedBaseAreaWidget::Init()
{
    if (!Owner().IsActive()) return;
    int maxPlot = 0;
    for (const auto& plot : m_widgets) maxPlot = std::max(maxPlot, plot->PlotIndex());
    const auto& levels = BaseParams::Instance()->m_stronghold.m_levels;
    // If the levels allow 3, 5 and 8 plots and the highest plot is 4, the second entry is found:
    // m_strongholdLevel is 1 and the player reads 2.
    const auto opens = std::ranges::find_if(levels, [maxPlot](const auto& level) { return level->m_plots >= maxPlot; });
    m_strongholdLevel = int(opens - levels.begin());
    Get<ZT::Variables>()->SetVariable("stronghold_level", m_strongholdLevel + 1);
    // Removing first keeps a repeated Init from subscribing twice.
    PlayerData::GetBase()->m_baseUpdatedEvents.Remove(this, &LockedBaseAreaWidget::UpdateLevel);
    PlayerData::GetBase()->m_baseUpdatedEvents.Add(this, &LockedBaseAreaWidget::UpdateLevel);
    UpdateLevel();
}

void LockedBaseAreaWidget::UpdateLevel()
{
    const bool isTold = PlayerData::GetTutorial()->IsLessonDone(PlayerTutorial::eLesson::CampaignFive);
    // Until the lesson is done the object is hidden too, whatever the level.
    if (PlayerData::GetBase()->StrongholdLevel() >= m_strongholdLevel || !isTold) Owner().SetActive(false);
}

void LockedBaseAreaWidget::OnClicked()
{
    engine::Notice::Show(ZT::Localization::Format("TEXT_LotOpensWithStronghold", m_strongholdLevel + 1));
}

void LockedBaseAreaWidget::OnDisable()
{
    // When the player's data is already gone, there is nothing left to unsubscribe from.
    if (PlayerData::Instance()) PlayerData::GetBase()->m_baseUpdatedEvents.Remove(this, &LockedBaseAreaWidget::UpdateLevel);
}

const bool LockedBaseAreaWidget::g_described = engine::Describe<LockedBaseAreaWidget>("LockedBaseAreaWidget")
                                                   .Set<&LockedBaseAreaWidget::m_widgets>("plots")
                                                   .On<&LockedBaseAreaWidget::OnClicked>("OnClicked")
                                                   .Requires<ZT::Variables>();
