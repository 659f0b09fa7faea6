#include "screens/base/production/TrainingCampScreen.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "engine/ui/widgets/ScrollView.h"
#include "foundation/Debug.h"
#include "gamedata/base/BaseParams.h"
#include "gamedata/base/ForgeDefinition.h"
#include "gamedata/base/TrainingCampDefinition.h"
#include "player/base/BaseData.h"
#include "player/PlayerResources.h"
#include "player/WhoPlays.h"
#include "requests/BaseRequests.h"
#include "screens/base/production/Production.h"
#include "screens/base/production/TrainingCampItem.h"
#include "screens/base/production/TrainingConfirmationScreen.h"
#include "screens/base/resources/ResourceBars.h"
#include "server/ServerTime.h"
#include "ui/dd/Variables.h"
#include "ui/screens/WhileShown.h"
#include "ui/shared/ConfirmationDialog.h"

using engine::Ref, engine::Value, engine::World;

static constexpr double SEND_DELAY = 2; // seconds after the last tap
static constexpr int LEVELS_AHEAD = 2;  // that are shown before they open

void TrainingCampScreen::Awake()
{
    SingletonFEScreen::Awake();
    m_bars = Owner().GetAllBelow<ResourceBarWidget>(true);
}

std::shared_ptr<ResearchCraftingBuildingData> TrainingCampScreen::CampData() const
{
    const auto standing = std::dynamic_pointer_cast<ResearchCraftingBuildingData>(PlayerData::GetBase()->GetBuildingInPlot(m_plotIndex));
    return standing ? standing : std::make_shared<TrainingCampData>(BaseParams::Instance()->m_trainingCamp, -1, m_plotIndex);
}

void TrainingCampScreen::OnTransitionInStarted()
{
    m_numTraining = 0;
    m_trainingCost.Clear();
    ZT::WhileShown(this, PlayerData::GetBase()->m_baseUpdatedEvents, &TrainingCampScreen::Refresh);
    ZT::WhileShown(this, PlayerData::GetResources()->m_resourcesUpdatedEvent, &TrainingCampScreen::Refresh);
    Refresh();
    ScrollToMainItem();
}

void TrainingCampScreen::OnTransitionOutStarted()
{
    if (PlayerData::Instance()) Send();
}

void TrainingCampScreen::OnApplicationPause(bool)
{
    if (PlayerData::Instance()) Send();
}

void TrainingCampScreen::OnUpdateCurrent()
{
    if (m_numTraining != 0 && World::Current().Time() > m_sendTime) Send();
    const auto camp = CampData();
    if (camp->GetNumberReadyToCollect() != m_numReady) Refresh();
}

// Those that are open, a few that come next, and the last one as something to look forward to.
template <class Levels> static void AddLevels(const Value& rows, const Levels& levels, int buildingLevel)
{
    for (const auto& level : levels)
        if (level->TrainingLevel <= buildingLevel + LEVELS_AHEAD || level == levels.back())
            rows.Add(Value(std::shared_ptr<const ResearchableProductionLevel>(level)));
}

void TrainingCampScreen::Refresh()
{
    const auto camp = CampData();
    if (!camp->IsBuilt()) Debug::LogError(fmt::format("Don't know how to init TrainingCampScreen for plot {}", m_plotIndex), this);
    const Value rows = Value::NewList();
    m_maxTrainCap = NO_LIMIT;
    const auto* forge = dynamic_cast<const ForgeDefinition*>(&camp->GetCampDefinition());
    if (forge) {
        const auto& caps = forge->m_maxCraftingCap;
        if (!caps.empty()) m_maxTrainCap = caps[size_t(std::clamp(camp->Level(), 0, int(caps.size()) - 1))];
        for (const auto& item : forge->m_otherItems) rows.Add(Value(std::shared_ptr<const ResearchableProductionLevel>(item)));
        AddLevels(rows, forge->m_levels, camp->Level());
    } else {
        AddLevels(rows, dynamic_cast<const TrainingCampDefinition&>(camp->GetCampDefinition()).m_levels, camp->Level());
    }
    m_numReady = camp->GetNumberReadyToCollect();
    m_dd->SetVariable("can_collect", m_numReady > 0);
    m_dd->SetVariable("is_free_to_skip", IsFreeToSkip);
    m_dd->SetVariable("building_type", camp->BuildingType());
    m_dd->SetVariable("level", camp->Level());
    m_itemPopulator->Populate(rows, [row = forge ? "craft" : "train"](const Value&) { return row; });
}

void TrainingCampScreen::ScrollToMainItem()
{
    Ref<engine::RectTransform> main;
    m_itemPopulator->IterateActiveItems([&](int, engine::RectTransform& item) {
        if (!main && item.Get<TrainingCampItem>()->IsMainItem()) main = &item;
    });
    if (!main || !m_scroll) return;
    engine::RectTransform& content = *m_scroll->Content();
    const float place = content.InverseTransformPoint(main->Position()).y;
    content.SetAnchoredPosition({content.AnchoredPosition().x, -m_scroll->Viewport().Size().y / 2 - place});
    const engine::Vector2 position = m_scroll->NormalisedPosition();
    m_scroll->SetNormalisedPosition({position.x, std::clamp(position.y, 0.0f, 1.0f)});
}

// As if all taps had been sent

int TrainingCampScreen::GetNumberTraining() const { return CampData()->NumTraining() + m_numTraining; }
int TrainingCampScreen::GetTrainingLevel() const { return m_numTraining >= 1 ? m_trainLevel->TrainingLevel : CampData()->TrainLevel(); }

int TrainingCampScreen::GetNumTrainingAffordable(const ResourceCollection& cost) const
{
    int affordable = NO_LIMIT;
    for (const ResourceCollection::Item& item : cost.m_items) {
        if (item.m_amount <= 0) continue;
        const int left = PlayerData::GetResources()->GetResource(item.m_resourceType) - GetQueuedTrainingCost(item.m_resourceType);
        affordable = std::min(affordable, left / item.m_amount);
    }
    return affordable;
}

double TrainingCampScreen::GetTrainingFinishTime() const
{
    const auto camp = CampData();
    const auto level = camp->GetLevelDefinition(GetTrainingLevel());
    const double start = camp->IsTraining() ? camp->TrainingStartTime() : m_trainingStartTime;
    return start + double(level ? level->m_trainingTime : 0) * (camp->NumTrainingSinceStart() + m_numTraining);
}

// Taps

void TrainingCampScreen::OnTrainClicked(Ref<TrainingCampItem> item)
{
    const int number = GetNumberTraining();
    if (number >= m_maxTrainCap) {
        ConfirmationDialog::Instance()->Tell("TEXT_CraftingLimitReached_Title", "TEXT_CraftingLimitReached_Body");
        return;
    }
    if (number > 0 && item->CanAfford()) return IncrementTraining(item->LevelDefinition);
    Send();
    TrainingConfirmationScreen::Open(item->LevelDefinition, [level = item->LevelDefinition] { Instance()->IncrementTraining(level); });
}

void TrainingCampScreen::OnDecreaseTrainingClicked(Ref<TrainingCampItem> item)
{
    if (GetNumberTraining() <= 0) return;
    const Level level = item->LevelDefinition;
    if (m_numTraining > 0 || CanStoreResources(level->m_trainingCost)) return DecrementTraining(level, true);
    const bool isCamp = CampData()->ResearchType() == eResearchType::Training;
    ConfirmationDialog::Instance()->Ask(isCamp ? "TEXT_DecreaseTrainingStorageWarningTitle" : "TEXT_DecreaseCraftingStorageWarningTitle",
                                        isCamp ? "TEXT_DecreaseTrainingStorageWarningMessage"
                                               : "TEXT_DecreaseCraftingStorageWarningMessage",
                                        "TEXT_Remove", "TEXT_Cancel", "overlay", [level](bool yes) {
                                            if (yes) Instance()->DecrementTraining(level, false);
                                        });
}

bool TrainingCampScreen::CanStoreResources(const ResourceCollection& resources) const
{
    return std::ranges::all_of(resources.m_items, [this](const ResourceCollection::Item& item) {
        const int64_t room = int64_t(PlayerData::GetBase()->GetMaxStorage(item.m_resourceType)) +
                             GetQueuedTrainingCost(item.m_resourceType) - PlayerData::GetResources()->GetResource(item.m_resourceType);
        return item.m_amount <= room;
    });
}

void TrainingCampScreen::IncrementTraining(const Level& level)
{
    if (m_numTraining == 0) m_trainingStartTime = ServerTime::GetCurrentTimeInSeconds();
    m_trainingCost.AddResources(level->m_trainingCost);
    NoteTap(level, 1);
}

void TrainingCampScreen::DecrementTraining(const Level& level, bool refund)
{
    if (GetNumberTraining() <= 0) return;
    if (refund) m_trainingCost.RemoveResources(level->m_trainingCost);
    NoteTap(level, -1);
}

void TrainingCampScreen::NoteTap(const Level& level, int change)
{
    m_trainLevel = level;
    m_numTraining += change;
    m_sendTime = World::Current().Time() + SEND_DELAY;
    ShowWhatWillBeLeft();
    Refresh();
}

void TrainingCampScreen::ShowWhatWillBeLeft()
{
    for (const auto& bar : m_bars) bar->RefreshWithOffset(-GetQueuedTrainingCost(bar->GetResourceType()));
}

void TrainingCampScreen::Send()
{
    if (m_numTraining == 0) return;
    const int change = std::exchange(m_numTraining, 0);
    const ResourceCollection cost = std::exchange(m_trainingCost, {});
    const double startTime = std::exchange(m_trainingStartTime, 0);
    const auto camp = CampData();
    if (!camp->IsBuilt()) return;
    if (change > 0)
        std::make_shared<StartTrainingLogic>(camp, m_trainLevel, change, cost, startTime)->Submit();
    else
        std::make_shared<DecreaseTrainingLogic>(camp, m_trainLevel, -change, cost, camp->NumTraining() + change)->Submit();
    Refresh();
}

void TrainingCampScreen::OnResearchClicked(Ref<TrainingCampItem> item)
{
    TrainingConfirmationScreen::Open(item->LevelDefinition, [level = item->LevelDefinition] { Instance()->StartResearch(level); });
}

void TrainingCampScreen::StartResearch(const Level& level)
{
    if (const auto camp = CampData(); camp->IsBuilt()) std::make_shared<StartResearchLogic>(*camp, *level)->Submit();
    Refresh();
}

void TrainingCampScreen::OnCollectClicked() { Production::Collect(CampData()); }

const bool TrainingCampScreen::g_described = engine::Describe<TrainingCampScreen>("TrainingCampScreen")
                                                 .Set<&TrainingCampScreen::m_itemPopulator>("rows")
                                                 .Set<&TrainingCampScreen::m_scroll>("scroll")
                                                 .On<&TrainingCampScreen::OnTransitionInStarted>("OnTransitionInStarted")
                                                 .On<&TrainingCampScreen::OnTransitionOutStarted>("OnTransitionOutStarted")
                                                 .On<&TrainingCampScreen::OnUpdateCurrent>("OnUpdateCurrent")
                                                 .On<&TrainingCampScreen::OnTrainClicked>("OnTrainClicked")
                                                 .On<&TrainingCampScreen::OnDecreaseTrainingClicked>("OnDecreaseTrainingClicked")
                                                 .On<&TrainingCampScreen::OnResearchClicked>("OnResearchClicked")
                                                 .On<&TrainingCampScreen::OnCollectClicked>("OnCollectClicked")
                                                 .Requires<ZT::Variables>();
