#include "screens/base/BuildingPlotWidget.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "foundation/Debug.h"
#include "gamedata/base/BaseParams.h"
#include "gamedata/settings/ClientTweakParams.h"
#include "player/base/BaseData.h"
#include "player/PlayerResources.h"
#include "player/WhoPlays.h"
#include "screens/base/BaseWidgetManager.h"
#include "screens/base/building/BuildPrice.h"
#include "screens/base/BuildingPicture.h"
#include "server/ServerTimeWait.h"
#include "ui/dd/Variables.h"

using engine::Ref, engine::SceneObject;

static constexpr double FARM_CLOSED_TIME = 300; // seconds after it was emptied
static constexpr double FARM_CHECK_TIME = 30;

static double Now() { return ServerTime::GetCurrentTimeInSeconds(); }

void BuildingPlotWidget::Awake() { m_dd = Get<ZT::Variables>(); }

void BuildingPlotWidget::Init(int index)
{
    m_plotIndex = index;
    m_dd->SetVariable("plot_index", index);
    SetSelected(false);
    Refresh();
}

void BuildingPlotWidget::SetSelected(bool isSelected) { m_dd->SetVariable("is_selected", isSelected); }

const BuildingDefinition* BuildingPlotWidget::BuildingDefinition() const
{
    return m_buildingData ? &m_buildingData->GetDefinition() : nullptr;
}

BuildingPlotWidget::eState BuildingPlotWidget::FindBuilding()
{
    const BaseData& base = *PlayerData::GetBase();
    m_buildingData = m_plotIndex > base.GetAvailablePlotCount() ? nullptr : base.GetBuildingInPlot(m_plotIndex);
    if (m_plotIndex > base.GetAvailablePlotCount()) return eState::LOCKED;
    if (!m_buildingData) return eState::EMPTY;
    if (base.IsUpgrading(*m_buildingData)) {
        m_buildingState = eBuildingState::Building;
        m_levelBefore = m_buildingData->Level();
        return eState::UPGRADING;
    }
    if (m_buildingState == eBuildingState::Building && m_buildingData->Level() > m_levelBefore) {
        m_buildingState = eBuildingState::Completed;
        BaseWidgetManager::Instance()->OnBuildingFinished(*this);
    }
    return eState::ACTIVE;
}

void BuildingPlotWidget::ShowTemplate()
{
    if (m_child) engine::World::Current().Destroy(*std::exchange(m_child, {}));
    const Ref<SceneObject> original[] = {m_locked, m_empty, m_active, m_upgrading};
    if (const Ref<SceneObject> shown = original[size_t(m_state)])
        m_child = &engine::World::Current().Instantiate(*shown, GetTransform().Position(), {}, &Owner());
    if (!m_child) return;
    m_child->GetTransform().SetLocalScale({1, 1, 1});
    m_child->SetActive(true);
}

void BuildingPlotWidget::Refresh()
{
    const eState state = FindBuilding();
    if (state != std::exchange(m_state, state) || !m_child) ShowTemplate();
    m_dd->SetVariable("is_new", false);
    m_dd->SetVariable("hint_arrow", "OFF");
    m_dd->SetVariable("training_state", "INACTIVE");
    m_dd->SetVariable("state", m_state);
    m_dd->SetVariable("building_completed", m_buildingState == eBuildingState::Completed);
    m_upgradeTime = 0;
    Stop(m_timer);
    if (m_specialPlotIndex && !m_buildingData) BuildPrice::Show(*m_dd, *BaseParams::Instance()->m_scrapyard.m_upgrades.front());
    if (!m_buildingData) return;

    m_dd->SetVariable("building_type", m_buildingData->BuildingType());
    m_dd->SetVariable("level", m_buildingData->Level());
    m_dd->SetVariable("picture", BuildingPicture(m_buildingData->BuildingType(), m_buildingData->Level()));
    m_dd->SetVariable("can_upgrade", CanUpgrade());
    if (!Owner().IsActive()) return;
    if (m_state == eState::UPGRADING)
        StartTask(m_timer, WatchBuilder());
    else if (const auto farm = std::dynamic_pointer_cast<FarmBuildingData>(m_buildingData))
        StartTask(m_timer, WatchFarm(farm));
    else if (const auto camp = std::dynamic_pointer_cast<ResearchCraftingBuildingData>(m_buildingData))
        StartTask(m_timer, WatchTraining(camp));
    else
        m_dd->SetVariable("can_collect", false);
}

bool BuildingPlotWidget::CanUpgrade() const
{
    const BaseData& base = *PlayerData::GetBase();
    if (base.HideCollectAndUpgrade || m_buildingData->IsMaxUpgraded() || !m_buildingData->CanUpgrade()) return false;
    const BuildingDefinition::Upgrade& next = m_buildingData->GetUpgradeDefinition();
    return PlayerData::GetResources()->CanAfford(next.m_cost) && base.HasFreeBuilder() && base.StrongholdLevel() >= next.m_strongholdLevel;
}

engine::Task BuildingPlotWidget::WatchBuilder()
{
    const BaseData::Builder builder = PlayerData::GetBase()->GetBuilder(*m_buildingData);
    m_upgradeTime = builder->FinishTime();
    m_dd->SetVariable("build_time", m_upgradeTime);
    m_dd->SetVariable("can_collect", false);
    while (m_state == eState::UPGRADING) {
        m_dd->SetVariable("build_progress", builder->GetUpgradeProgress(*m_buildingData));
        co_await engine::NextFrame();
    }
}

engine::Task BuildingPlotWidget::WatchFarm(std::shared_ptr<FarmBuildingData> farm)
{
    m_dd->SetVariable("collect_type", farm->ResourceType());
    m_dd->SetVariable("is_full", false);
    m_dd->SetVariable("can_collect", false);
    if (!farm->IsBuilt()) co_return;
    co_await ServerTimeAfter(farm->FarmStartTime() + FARM_CLOSED_TIME);
    while (farm->GetFarmedAmount() <= 0) co_await ServerTimeAfter(Now() + FARM_CHECK_TIME);
    m_dd->SetVariable("can_collect", !PlayerData::GetBase()->HideCollectAndUpgrade);
    co_await ServerTimeAfter(Now() + double(farm->GetTimeUntilFull()));
    m_dd->SetVariable("is_full", true);
}

engine::Task BuildingPlotWidget::WatchTraining(std::shared_ptr<ResearchCraftingBuildingData> camp)
{
    if (camp->IsResearching()) {
        m_dd->SetVariable("can_collect", false);
        m_dd->SetVariable("training_state", "RESEARCHING");
        m_dd->SetVariable("max_train_time", camp->GetLevelDefinition(camp->ResearchLevel())->m_researchTime);
        m_dd->SetVariable("collect_time", camp->ResearchFinishTime());
        m_dd->SetVariable("training_finish_time", camp->ResearchFinishTime());
        co_return;
    }
    m_dd->SetVariable("is_full", false);
    if (camp->ResearchType() == eResearchType::Training) {
        m_dd->SetVariable("collect_type", eResourceType::recruits);
    } else if (camp->IsTraining() || camp->IsReadyToCollect()) {
        const auto level = camp->GetLevelDefinition(camp->TrainLevel());
        m_dd->SetVariable("collect_type", dynamic_cast<const ForgeDefinition::Level&>(*level).m_craftedItem);
    }
    while (camp->IsTraining()) {
        m_dd->SetVariable("can_collect", camp->IsReadyToCollect());
        m_dd->SetVariable("training_state", "TRAINING");
        m_dd->SetVariable("training_finish_time", camp->GetTrainingFinishTime());
        m_dd->SetVariable("max_train_time", camp->GetLevelDefinition(camp->TrainLevel())->m_trainingTime);
        m_dd->SetVariable("collect_time", camp->GetNextCollectTime());
        co_await engine::NextFrame();
        co_await ServerTimeAfter(camp->GetNextCollectTime());
    }
    m_dd->SetVariable("can_collect", camp->IsReadyToCollect());
    m_dd->SetVariable("training_state", "INACTIVE");
    const bool isCamp = camp->ResearchType() == eResearchType::Training;
    if (isCamp && PlayerData::GetLevel() <= ClientTweakParams::Instance()->m_showTrainHintArrowLevel && ShowTrainingHintArrow(*camp))
        m_dd->SetVariable("hint_arrow", "TRAIN");
}

bool BuildingPlotWidget::ShowTrainingHintArrow(const ResearchCraftingBuildingData& camp) const
{
    const BaseData& base = *PlayerData::GetBase();
    if (PlayerData::GetResources()->GetResource(eResourceType::recruits) < base.GetMaxStorage(eResourceType::recruits)) return false;
    return std::ranges::none_of(base.GetBuildings(eBuildingType::training_camp), [&](const auto& building) {
        const auto& other = dynamic_cast<const TrainingCampData&>(*building);
        const bool isBetter = std::pair(other.Level(), other.PlotIndex()) > std::pair(camp.Level(), camp.PlotIndex());
        return isBetter || other.IsTraining() || other.IsReadyToCollect();
    });
}

const bool BuildingPlotWidget::g_described = engine::Describe<BuildingPlotWidget>("BuildingPlotWidget")
                                                 .Set<&BuildingPlotWidget::m_specialPlotIndex>("special_plot")
                                                 .Set<&BuildingPlotWidget::m_locked>("locked")
                                                 .Set<&BuildingPlotWidget::m_empty>("empty")
                                                 .Set<&BuildingPlotWidget::m_active>("active")
                                                 .Set<&BuildingPlotWidget::m_upgrading>("upgrading")
                                                 .On<&BuildingPlotWidget::OnBuildClicked>("OnBuildClicked")
                                                 .On<&BuildingPlotWidget::OnCollectClicked>("OnCollectClicked")
                                                 .On<&BuildingPlotWidget::OnBuildingSelected>("OnBuildingSelected")
                                                 .Requires<ZT::Variables>();
