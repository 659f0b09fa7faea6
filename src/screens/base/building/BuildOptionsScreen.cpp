#include "screens/base/building/BuildOptionsScreen.h"
#include "engine/core/Describe.h"
#include "gamedata/base/BaseParams.h"
#include "player/base/BaseData.h"
#include "player/PlayerResources.h"
#include "player/PlayerTutorial.h"
#include "screens/base/BaseWidgetManager.h"
#include "screens/base/building/BuildingUpgradeController.h"
#include "ui/dd/Variables.h"
#include "ui/flow/FEFlowController.h"

using engine::Value;

// The options

void BuildOptionsItem::OnInitItem(const Value& data)
{
    const auto type = eBuildingType(data.ToInt32());
    const BaseParams& table = *BaseParams::Instance();
    Definition = &table.GetBuildingDefinition(type);
    const BuildingDefinition::Upgrade& first = *Definition->m_upgrades.front();
    Cost = first.m_cost;
    const bool isFirstForge =
        type == eBuildingType::forge && !PlayerData::GetTutorial()->IsLessonDone(PlayerTutorial::eLesson::ForgeUnlocked);
    if (isFirstForge || type == BuildOptionsScreen::FreeBuildingType()) Cost = {{{eResourceType::metal, 0}}};
    const int unlockLevel = table.GetStrongholdLevelForTypeUnlock(type);
    IsUnlocked = PlayerData::GetBase()->StrongholdLevel() >= unlockLevel;

    ZT::Variables& dd = *Get<ZT::Variables>();
    dd.SetVariable("type", type);
    dd.SetVariable("time", first.m_upgradeTime);
    const auto shown = Cost.m_items.empty() ? ResourceCollection::Item{eResourceType::metal, 0} : Cost.m_items.front();
    dd.SetVariable("cost", shown.m_amount);
    dd.SetVariable("cost_type", shown.m_resourceType);
    dd.SetVariable("can_afford", PlayerData::GetResources()->CanAfford(Cost));
    dd.SetVariable("is_stronghold_unlocked", IsUnlocked);
    dd.SetVariable("target_stronghold_level", unlockLevel + 1);
    dd.SetVariable("is_tutorial_target", type == BuildOptionsScreen::TutorialBuildingType());
}

const bool BuildOptionsItem::g_described = engine::Describe<BuildOptionsItem>("BuildOptionsItem").Requires<ZT::Variables>();

// The screen

// Those that the stronghold has room for, and those that a later one will bring.
void BuildOptionsScreen::OnTransitionInStarted()
{
    const BaseData& base = *PlayerData::GetBase();
    const int strongholdLevel = base.StrongholdLevel();
    const Value buildings = Value::NewList();
    for (int i = int(eBuildingType::cash_farm); i <= int(eBuildingType::forge); ++i) {
        const auto type = eBuildingType(i);
        const int most = BaseParams::Instance()->GetMaxBuildingsAtLevel(strongholdLevel, type);
        if (TutorialBuildingType() != eBuildingType::NUM && TutorialBuildingType() != type)
            continue; // nothing else is for sale in a lesson
        if (most > 0 ? base.GetNumBuildingsOfType(type, true) < most : strongholdLevel > 0) buildings.Add(type);
    }
    m_dd->SetVariable("can_close", TutorialBuildingType() == eBuildingType::NUM);
    m_dd->SetVariable("buildings", buildings);
    m_dd->SetVariable("has_buildings", buildings.Size() > 0);
    m_dd->SetVariable("rows", (buildings.Size() + 1) / 2); // the screen shows two side by side
    if (const auto view = BaseWidgetManager::Instance()) {
        view->OnBackgroundClicked();
        view->LookAtAbove(m_sheet->Size().y, m_plotIndex);
    }
}

void BuildOptionsScreen::OnBuyClicked(engine::Ref<BuildOptionsItem> item)
{
    if (!item || !item->IsUnlocked) return;
    BuildingUpgradeController::Instance()->InitBuild(*item->Definition, item->Cost, m_plotIndex);
    ZT::SendFlowEvent("ON_BUILD");
}

void BuildOptionsScreen::GoToHq()
{
    PlayerData::GetBase()->StorageFullSuggestionPlot = PlayerData::GetBase()->GetStronghold()->PlotIndex();
    ZT::SendFlowEvent("ON_BACK");
}

const bool BuildOptionsScreen::g_described = engine::Describe<BuildOptionsScreen>("BuildOptionsScreen")
                                                 .Set<&BuildOptionsScreen::m_sheet>("sheet")
                                                 .On<&BuildOptionsScreen::OnTransitionInStarted>("OnTransitionInStarted")
                                                 .On<&BuildOptionsScreen::OnTransitionOutStarted>("OnTransitionOutStarted")
                                                 .On<&BuildOptionsScreen::OnBuyClicked>("OnBuyClicked")
                                                 .On<&BuildOptionsScreen::GoToHq>("GoToHq")
                                                 .Requires<ZT::Variables>();
