/*
 * Drives one entry of the training or crafting list: one level that can be learnt, produced,
 * skipped or collected. Refresh is the centre of it: it derives the state from the building and
 * the screen, writes the variables for that state and, where something is running, sets a timer
 * with which Update calls it again. The click handlers act on the state that the last Refresh
 * found. The queue belongs to TrainingCampScreen and is shared by its items, so the screen must
 * exist whenever an item works.
 */
#include "screens/base/production/TrainingCampItem.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "foundation/text/Localization.h"
#include "gamedata/base/ForgeDefinition.h"
#include "gamedata/base/TrainingCampDefinition.h"
#include "gamedata/heroes/HeroParams.h"
#include "player/base/BaseData.h"
#include "player/PlayerResources.h"
#include "requests/BaseRequests.h"
#include "rules/SkipPrice.h"
#include "screens/base/production/Production.h"
#include "screens/base/production/TrainingCampScreen.h"
#include "screens/base/SkipWait.h"
#include "server/ServerTime.h"
#include "ui/dd/Variables.h"

using engine::Value;

static TrainingCampScreen& Screen() { return *TrainingCampScreen::Instance(); }

void TrainingCampItem::OnInitItem(const Value& data)
{
    // Set before Refresh, which reads the level throughout.
    LevelDefinition = data.AsRecord<const ResearchableProductionLevel>();
    Refresh();
}

// The checks run in order of precedence and the first that fits wins: building level too low,
// units in production, units to collect, then research. While the work is on another level, this
// one is busy, and whether it has been learnt decides which of the two busy states it gets.
TrainingCampItem::eState TrainingCampItem::FindState() const
{
    const auto camp = Screen().CampData();
    const bool isResearched = PlayerData::GetBase()->IsResearched(LevelDefinition->MinBuildingLevel(), LevelDefinition->ResearchType());
    const eState busy = isResearched ? eState::BUSY_TRAINING : eState::BUSY_RESEARCH;
    const bool isInQueue = Screen().GetTrainingLevel() == LevelDefinition->TrainingLevel;
    if (camp->Level() < LevelDefinition->MinBuildingLevel()) return eState::LOCKED;
    // Comes before the check for finished units, so as long as something is still being made,
    // units that are ready don't yet lead to FINISHED_TRAINING.
    if (Screen().GetNumberTraining() > 0) return isInQueue ? eState::IS_TRAINING : busy;
    if (camp->GetNumberReadyToCollect() > 0) return isInQueue ? eState::FINISHED_TRAINING : busy;
    if (!camp->IsResearching()) return isResearched ? eState::READY_TRAINING : eState::READY_RESEARCH;
    // While level 3 is being researched, the item of level 3 is IS_RESEARCHING, and that of level
    // 2, already learnt, is BUSY_TRAINING.
    return camp->IsResearching(LevelDefinition->TrainingLevel) ? eState::IS_RESEARCHING : busy;
}

// What keeps the building busy: that comes first.
static std::string DescribeWork(const ResearchCraftingBuildingData& camp)
{
    // Follows the same precedence as FindState: making, then made, and otherwise research, whose
    // level comes from the building and not from the queue.
    const bool isMaking = Screen().GetNumberTraining() > 0, isMade = !isMaking && camp.GetNumberReadyToCollect() > 0;
    const auto work = camp.GetLevelDefinition(isMaking || isMade ? Screen().GetTrainingLevel() : camp.ResearchLevel());
    std::string name;
    if (const auto hero = std::dynamic_pointer_cast<const TrainingCampDefinition::Level>(work)) name = "TEXT_HeroName_" + hero->m_heroIcon;
    if (const auto item = std::dynamic_pointer_cast<const ForgeDefinition::Level>(work))
        name = "TEXT_ResourceName_" + std::string(engine::EnumText(item->m_craftedItem));
    return ZT::Localization::Format(isMade ? "TEXT_CollectXFirst" : "TEXT_WaitsForX", ZT::Localization::Get(name));
}

// What is to be paid for the next step, one kind after the other.
static Value DescribeCost(const ResourceCollection& cost)
{
    const Value list = Value::NewList();
    // Each kind is checked by itself, so the one that is short can be marked while the others
    // aren't.
    for (const ResourceCollection::Item& item : cost.m_items)
        list.Add(Value::NewObject({{"type", engine::EnumText(item.m_resourceType)},
                                   {"count", item.m_amount},
                                   {"can_afford", PlayerData::GetResources()->CanAfford(item)}}));
    return list;
}

void TrainingCampItem::Refresh()
{
    ZT::Variables& dd = *Get<ZT::Variables>();
    m_state = FindState();
    // Cleared first, since only ShowTimer sets them again; in a state without a countdown, Update
    // then has nothing to do.
    m_refreshTimer = 0;
    m_gemsToSkip = 0;
    dd.SetVariable("level", LevelDefinition->TrainingLevel);
    if (const auto hero = std::dynamic_pointer_cast<const TrainingCampDefinition::Level>(LevelDefinition)) {
        dd.SetVariable("hero", hero->m_heroIcon);
        if (const auto definition = HeroParams::Instance()->GetHeroDef(hero->m_heroIcon))
            dd.SetVariable("color", engine::EnumText(definition->m_element));
    }
    if (const auto item = std::dynamic_pointer_cast<const ForgeDefinition::Level>(LevelDefinition)) {
        dd.SetVariable("item", item->m_craftedItem);
        dd.SetVariable("current_amount", PlayerData::GetResources()->GetResource(item->m_craftedItem));
    }
    const int number = Screen().GetNumberTraining(), most = Screen().MaxTrainCap();
    // Limited both by what can be paid for and by the room left. With a cap of 10, 7 in the queue
    // and means for 5, it is 3; a queue above the cap counts as no room, not as a negative number.
    NumAvailable = std::min(Screen().GetNumTrainingAffordable(LevelDefinition->m_trainingCost), std::max(0, most - number));
    dd.SetVariable("can_afford", CanAfford());
    dd.SetVariable("is_free_to_skip", Screen().IsFreeToSkip);
    dd.SetVariable("max_training_cap", most);
    dd.SetVariable("is_at_training_cap", number == most);
    dd.SetVariable("needed_level", LevelDefinition->MinBuildingLevel());
    dd.SetVariable("unit_time", LevelDefinition->m_trainingTime);
    dd.SetVariable("learning_time", LevelDefinition->m_researchTime);
    const bool isBusy = m_state == eState::BUSY_TRAINING || m_state == eState::BUSY_RESEARCH;
    if (isBusy) dd.SetVariable("busy_with", DescribeWork(*Screen().CampData()));
    const bool isToLearn = m_state == eState::READY_RESEARCH;
    dd.SetVariable("learning_price", LevelDefinition->m_researchCost.GetResourceCost(eResourceType::cash));
    dd.SetVariable("cost", DescribeCost(isToLearn ? LevelDefinition->m_researchCost : LevelDefinition->m_trainingCost));

    if (m_state == eState::IS_RESEARCHING) {
        // Nothing can be added while the level is still being learnt, whatever the sum above gave.
        NumAvailable = 0;
        dd.SetVariable("num_available", 0);
        // Time and price come from the building that does the research; if none is found, no timer
        // starts.
        if (const auto researcher = FindResearcher())
            ShowTimer("research_time", "skip_research_cost", researcher->ResearchFinishTime(),
                      int(EconomyParams::eTimerType::TrainingCampResearch));
    } else if (m_state == eState::IS_TRAINING) {
        dd.SetVariable("num_available", NumAvailable);
        dd.SetVariable("training_amount", number);
        dd.SetVariable("can_decrease", number > 0);
        ShowTimer("training_time", "skip_training_cost", Screen().GetTrainingFinishTime(),
                  int(EconomyParams::eTimerType::TrainingCampTrain));
    } else if (m_state == eState::FINISHED_TRAINING) {
        dd.SetVariable("training_amount", Screen().CampData()->GetNumberReadyToCollect());
    }
    // Set last, when the values that go with the state are already in place.
    dd.SetVariable("state", m_state);
}

void TrainingCampItem::ShowTimer(const char* timeVariable, const char* costVariable, double finishTime, int timerType)
{
    const double now = ServerTime::GetCurrentTimeInSeconds();
    m_gemsToSkip = GetSkipPrice(EconomyParams::eTimerType(timerType), finishTime, now);
    // Runs until a second after the time left next passes a full minute. With 125 seconds left it
    // is 5 + 1 = 6, so the refresh comes at about 119 and works out the price anew.
    m_refreshTimer = float(std::fmod(finishTime - now, 60.0)) + 1;
    Get<ZT::Variables>()->SetVariable(timeVariable, finishTime);
    // Only the price shown drops to 0 when skipping is free; m_gemsToSkip keeps the computed one.
    Get<ZT::Variables>()->SetVariable(costVariable, Screen().IsFreeToSkip ? 0 : m_gemsToSkip);
}

// Goes through all buildings of the kind that fits the level and returns the first that is
// researching it, or null if none is. Callers must check for that.
std::shared_ptr<ResearchCraftingBuildingData> TrainingCampItem::FindResearcher() const
{
    const bool isHero = LevelDefinition->ResearchType() == eResearchType::Training;
    for (const auto& building : PlayerData::GetBase()->GetBuildings(isHero ? eBuildingType::training_camp : eBuildingType::forge))
        if (const auto one = std::dynamic_pointer_cast<ResearchCraftingBuildingData>(building);
            one && one->IsResearching(LevelDefinition->TrainingLevel))
            return one;
    return nullptr;
}

void TrainingCampItem::Update()
{
    // Zero means that no countdown runs. Refresh sets the next one itself if the state still needs
    // it.
    if (m_refreshTimer <= 0) return;
    m_refreshTimer -= engine::World::Current().DeltaTime();
    if (m_refreshTimer <= 0) Refresh();
}

void TrainingCampItem::OnCollect()
{
    // The state may date from the last Refresh; Production::Collect checks for itself that
    // something is ready.
    if (m_state == eState::FINISHED_TRAINING) Production::Collect(Screen().CampData());
}

void TrainingCampItem::OnSkip()
{
    using eReason = GameManager::eCantAffordReasons;
    // Free training skips the question, as there is no price to agree to.
    if (m_state == eState::IS_TRAINING && Screen().IsFreeToSkip) return ConfirmSkipTraining();
    if (m_state != eState::IS_TRAINING && m_state != eState::IS_RESEARCHING) return;
    const bool isTraining = m_state == eState::IS_TRAINING;
    // The answer comes back through SkipWaiting. For training, the gems that the queue itself
    // costs are passed along as well; research has no queue and passes 0.
    SkipWait::Ask(isTraining ? eReason::SKIP_TRAINING : eReason::SKIP_RESEARCH, m_gemsToSkip, {this, &TrainingCampItem::SkipWaiting},
                  isTraining ? Screen().GetQueuedTrainingCost(eResourceType::gems) : 0);
}

void TrainingCampItem::ConfirmSkipTraining()
{
    // The screen sends first, so that the skip is submitted after whatever it had to send.
    Screen().Send();
    Production::SkipQueue(Screen().CampData(), Screen().IsFreeToSkip);
}

// Meanwhile it may have ended by itself: then nothing is left to pay for. The price is that of the moment.
void TrainingCampItem::SkipWaiting(int)
{
    // Finds the state anew, as time has passed since the question. If the work has ended, neither
    // branch applies and nothing is submitted.
    Refresh();
    if (m_state == eState::IS_TRAINING) {
        ConfirmSkipTraining();
    } else if (m_state == eState::IS_RESEARCHING) {
        // Looked up again instead of being kept from the time of the question, and null if the
        // research is over.
        if (const auto researcher = FindResearcher()) std::make_shared<SkipResearchLogic>(*researcher)->Submit();
        Refresh();
    }
}

const bool TrainingCampItem::g_described = engine::Describe<TrainingCampItem>("TrainingCampItem")
                                               .On<&TrainingCampItem::OnSkip>("OnSkip")
                                               .On<&TrainingCampItem::OnCollect>("OnCollect")
                                               .Requires<ZT::Variables>();
