/*
 * Turns actions in the base into request data and the matching local changes. Constructors write
 * m_data, and many of them also change buildings and resources right there, before there can be an
 * answer; collecting crafted items and starting or decreasing training leave that to Apply.
 * HandleResponse then reads heroes or items from the answer, or logs analytics with values kept
 * from construction. Prices and finish times are reckoned from the server's clock, and where a
 * constructor both sends and uses such a value, it is computed once so that the two agree.
 */
#include "requests/BaseRequests.h"
#include "foundation/Assert.h"
#include "foundation/serialiser/DictReader.h"
#include "gamedata/base/ForgeDefinition.h"
#include "player/clan/PlayerClanData.h"
#include "player/goals/PlayerStats.h"
#include "player/PlayerResources.h"
#include "report/Analytics.h"
#include "rules/SkipPrice.h"
#include "server/ServerTime.h"

using engine::EnumText, engine::Value;

static double Now() { return ServerTime::GetCurrentTimeInSeconds(); }
// The "client_cost" of a request is a whole resource collection, so a price in gems is wrapped in
// one, even when it is 0.
static ResourceCollection Gems(int amount)
{
    ResourceCollection gems;
    gems.SetResource(eResourceType::gems, amount);
    return gems;
}
static int GemsToSkip(EconomyParams::eTimerType timer, double finishTime) { return GetSkipPrice(timer, finishTime, Now()); }

// The caller supplies both the amount and the new farm time. The same two values go to the server,
// the player's resources and the farm, so they cannot differ.
CollectFarmLogic::CollectFarmLogic(FarmBuildingData& farm, int amount, double newFarmTime)
{
    m_data.Serialise("building_type", farm.BuildingType());
    m_data.Serialise("index", farm.BuildingIndex());
    m_data.Serialise("resource_type", farm.ResourceType());
    m_data.Serialise("collect_amount", amount);
    m_data.Serialise("farm_ts", newFarmTime);
    PlayerData::GetResources()->_RewardResource(farm.ResourceType(), amount);
    farm._Collect(newFarmTime);
    PlayerData::GetStats()->OnFarmCollected(farm, amount);
}

// Each key of "new_heroes" is a hero's id and its value the record, so the id is set from the key
// before the record is read. The heroes are added to m_newHeroes, and one event is logged for
// each. The flag changes nothing but the "skipped" field of those events.
void NewHeroesLogic::ReadNewHeroes(const std::string& json, bool skipped)
{
    ZT::DictReader reader(json);
    reader.IterateHashtable("new_heroes", [&](const std::string& uid) {
        const auto hero = std::make_shared<RosterHero>();
        hero->m_id = uid;
        hero->Serialise(reader);
        m_newHeroes.push_back(hero);
    });
    for (const auto& hero : m_newHeroes)
        Analytics::Log("training_collect", Value::NewObject({{"hero_name", hero->GetName()},
                                                             {"rarity", EnumText(hero->GetRarity())},
                                                             {"element", EnumText(hero->GetElement())},
                                                             {"hero_id", hero->m_id},
                                                             {"training_gym_id", m_trainingCampData->TrainLevel()},
                                                             {"skipped", skipped}}));
}

// The camp has been moved into the base class by the time the body runs, so it is read through
// m_trainingCampData; the parameter is null by then. Neither the camp nor the roster is changed
// here.
CollectTrainingLogic::CollectTrainingLogic(std::shared_ptr<ResearchCraftingBuildingData> camp, int numReady) : Request(std::move(camp))
{
    m_data.Serialise("building_index", m_trainingCampData->BuildingIndex());
    m_data.Serialise("num_trained", numReady);
}

bool CollectTrainingLogic::HandleResponse(const std::string& json)
{
    ReadNewHeroes(json, false);
    return true;
}

// A free skip leaves m_skipCost at 0, yet still sends a cost of 0 gems. The price is fixed here
// once, so that the gems sent, spent and later logged are the same although the time left keeps
// shrinking.
SkipTrainingLogic::SkipTrainingLogic(std::shared_ptr<ResearchCraftingBuildingData> camp, bool isFree) : Request(std::move(camp))
{
    if (!isFree) m_skipCost = GemsToSkip(EconomyParams::eTimerType::TrainingCampTrain, m_trainingCampData->GetTrainingFinishTime());
    m_data.Serialise("building_index", m_trainingCampData->BuildingIndex());
    m_data.Serialise("client_cost", Gems(m_skipCost));
    PlayerData::GetResources()->_SpendResource(eResourceType::gems, m_skipCost);
}

bool SkipTrainingLogic::HandleResponse(const std::string& json)
{
    // Comes before the event below, which takes "hero_quantity" from the list this fills.
    ReadNewHeroes(json, true);
    Analytics::Log("training_skipped", Value::NewObject({{"training_gym_id", m_trainingCampData->TrainLevel()},
                                                         {"skip_currency", "gems"},
                                                         {"skip_cost_paid", m_skipCost},
                                                         {"hero_quantity", m_newHeroes.size()}}));
    return true;
}

bool CraftedItemsLogic::HandleResponse(const std::string& json)
{
    ZT::DictReader(json).Serialise("crafted_items", m_crafted);
    return true;
}

// Looks up the level the forge is working at. NUM stands for no item when there is no such level
// or it is not a forge's level.
static eResourceType CraftedItem(const ForgeData& forge)
{
    const auto level = std::dynamic_pointer_cast<const ForgeDefinition::Level>(forge.GetLevelDefinition(forge.TrainLevel()));
    return level ? level->m_craftedItem : eResourceType::NUM;
}

// CraftedType is declared before m_campData and so is initialised first, while forge still points
// to something. If the members were reordered, *forge would be read after the move.
CollectCraftingLogic::CollectCraftingLogic(std::shared_ptr<ForgeData> forge, int numReady)
    : CraftedType(CraftedItem(*forge)), NumCrafted(numReady), m_campData(std::move(forge))
{
    m_data.Serialise("building_index", m_campData->BuildingIndex());
    m_data.Serialise("num_trained", numReady);
}

// Rewards the type and number noted at construction, not what the forge holds now.
void CollectCraftingLogic::Apply()
{
    PlayerData::GetResources()->_RewardResource(CraftedType, NumCrafted);
    m_campData->_CollectTraining();
}

// Priced by the training camp's timer type, as forges share that timer. The price is taken, sent
// and spent here, and the forge itself is left as it is.
SkipCraftingLogic::SkipCraftingLogic(const ForgeData& forge, bool isFree)
{
    const int gems = isFree ? 0 : GemsToSkip(EconomyParams::eTimerType::TrainingCampTrain, forge.GetTrainingFinishTime());
    m_data.Serialise("building_index", forge.BuildingIndex());
    m_data.Serialise("client_cost", Gems(gems));
    PlayerData::GetResources()->_SpendResource(eResourceType::gems, gems);
}

CreateBuildingLogic::CreateBuildingLogic(const BuildingDefinition& definition, int plotIndex, const ResourceCollection& cost)
{
    // Rounded down to whole seconds: at 1000.7 an upgrade of 60 seconds ends at 1060. The time is
    // that of the first entry in m_upgrades, and at() throws if there is none.
    const double upgradeTS = std::floor(Now() + definition.m_upgrades.at(0)->m_upgradeTime);
    m_data.Serialise("building_type", definition.GetBuildingType());
    m_data.Serialise("upgrade_ts", upgradeTS);
    m_data.Serialise("plot_index", plotIndex);
    PlayerData::GetBase()->_CreateBuilding(definition, plotIndex, upgradeTS);
    // The cost is the caller's and is not compared with the definition.
    PlayerData::GetResources()->_SpendResources(cost);
    PlayerData::GetStats()->OnStartBuildingUpgrade(plotIndex);
}

StartBuildingUpgradeLogic::StartBuildingUpgradeLogic(BaseData::Building building) : m_buildingData(std::move(building))
{
    // A copy taken before the upgrade starts, so the cost spent below is that of this step
    // whatever _StartBuildingUpgrade does to the building.
    const BuildingDefinition::Upgrade upgrade = m_buildingData->GetUpgradeDefinition();
    const double upgradeTS = std::floor(Now() + upgrade.m_upgradeTime);
    m_data.Serialise("building_type", m_buildingData->BuildingType());
    m_data.Serialise("upgrade_ts", upgradeTS);
    m_data.Serialise("index", m_buildingData->BuildingIndex());
    PlayerData::GetBase()->_StartBuildingUpgrade(*m_buildingData, upgradeTS);
    PlayerData::GetResources()->_SpendResources(upgrade.m_cost);
    PlayerData::GetStats()->OnStartBuildingUpgrade(m_buildingData->PlotIndex());
}

bool StartBuildingUpgradeLogic::HandleResponse(const std::string&)
{
    Analytics::Log("building_upgrade_start",
                   Value::NewObject({{"building_name", EnumText(m_buildingData->BuildingType())},
                                     {"building_level", m_buildingData->Level() + 1},
                                     {"building_index", m_buildingData->BuildingIndex()},
                                     {"plot_index", m_buildingData->PlotIndex()},
                                     {"free_skip_building", PlayerData::GetBase()->ForcePlayerToSkipBuildingTime}}));
    return true;
}

SkipBuildingUpgradeLogic::SkipBuildingUpgradeLogic(BaseData::Building building, int gems)
    : m_buildingData(std::move(building)), m_cost(gems)
{
    ZT::Assert::Test(m_buildingData != nullptr, "Building data null");
    // Without a building m_data stays empty and no gems are spent; HandleResponse tests the
    // pointer again for the same reason.
    if (!m_buildingData) return;
    const int clan = PlayerData::GetClanData()->GetClanId();
    m_data.Serialise("building_type", m_buildingData->BuildingType());
    m_data.Serialise("index", m_buildingData->BuildingIndex());
    m_data.Serialise("client_cost", Gems(gems));
    // An id below 0 means no clan, and then the key is left out.
    if (clan >= 0) m_data.Serialise("clan_id", clan);
    // Must be read before _FinishUpgrade below ends the work. A finish time of 1500 at 1200 gives
    // 300 seconds; with no builder on this building it stays 0.
    if (const auto builder = PlayerData::GetBase()->GetBuilder(*m_buildingData)) m_timeRemaining = float(builder->FinishTime() - Now());
    PlayerData::GetResources()->_SpendResource(eResourceType::gems, gems);
    PlayerData::GetBase()->_FinishUpgrade(*m_buildingData);
}

bool SkipBuildingUpgradeLogic::HandleResponse(const std::string&)
{
    if (m_buildingData) m_buildingData->LogUpgrade(m_cost, m_timeRemaining, true);
    return true;
}

// Any building other than a training camp gets the forge's name. The name is kept as a view and
// not copied, so it must outlive the request, as string literals do.
ResearchCraftingLogic::ResearchCraftingLogic(const ResearchCraftingBuildingData& building, std::string_view campRequest,
                                             std::string_view forgeRequest)
    : m_handlerId(building.BuildingType() == eBuildingType::training_camp ? campRequest : forgeRequest)
{
    m_data.Serialise("building_index", building.BuildingIndex());
}

SkipResearchLogic::SkipResearchLogic(ResearchCraftingBuildingData& building)
    : ResearchCraftingLogic(building, "skipResearch", "skipCraftingResearch")
{
    // Priced before _CompleteResearch, since the price depends on the finish time the building
    // still has.
    const int gems = GemsToSkip(EconomyParams::eTimerType::TrainingCampResearch, building.ResearchFinishTime());
    m_data.Serialise("client_cost", Gems(gems));
    building._CompleteResearch();
    PlayerData::GetResources()->_SpendResource(eResourceType::gems, gems);
}

// The base class is built first and reads *building before the pointer is moved into m_campData.
// In the body only the members may be used, as building and level are null by then.
DecreaseTrainingLogic::DecreaseTrainingLogic(std::shared_ptr<ResearchCraftingBuildingData> building,
                                             std::shared_ptr<const ResearchableProductionLevel> level, int decreaseNum,
                                             const ResourceCollection& costChange, int finalNum)
    : ResearchCraftingLogic(*building, "decreaseTraining", "decreaseCrafting"), m_campData(std::move(building)),
      m_trainLevel(std::move(level)), m_decreaseNum(decreaseNum)
{
    // The change is below 0 for what the player gets back, so its sign is turned: -300 becomes
    // 300, which is both sent as the cost and rewarded in Apply.
    m_cost.CopyNegative(costChange);
    m_data.Serialise("train_level", m_trainLevel->TrainingLevel);
    m_data.Serialise("decrease_num", decreaseNum);
    m_data.Serialise("final_num", finalNum);
    m_data.Serialise("cost", m_cost);
}

void DecreaseTrainingLogic::Apply()
{
    m_campData->_DecreaseTraining(m_trainLevel->TrainingLevel, m_decreaseNum);
    PlayerData::GetResources()->_RewardResource(m_cost);
}

// Only notes and sends the values; the camp and the resources change in Apply. The start time
// comes from the caller, so the server and the camp get the same one.
StartTrainingLogic::StartTrainingLogic(std::shared_ptr<ResearchCraftingBuildingData> building,
                                       std::shared_ptr<const ResearchableProductionLevel> level, int number, const ResourceCollection& cost,
                                       double startTime)
    : ResearchCraftingLogic(*building, "startTraining", "startCrafting"), m_campData(std::move(building)), m_level(level->TrainingLevel),
      m_number(number), m_cost(cost), m_startTime(startTime)
{
    m_data.Serialise("train_time", m_startTime);
    m_data.Serialise("train_level", m_level);
    m_data.Serialise("train_num", m_number);
    m_data.Serialise("cost", m_cost);
}

void StartTrainingLogic::Apply()
{
    m_campData->_StartTraining(m_level, m_number, m_startTime);
    PlayerData::GetResources()->_SpendResources(m_cost);
}

// Unlike training, research takes effect while the request is constructed. The finish time goes
// only to the building; the server is sent the level and the cost.
StartResearchLogic::StartResearchLogic(ResearchCraftingBuildingData& building, const ResearchableProductionLevel& level)
    : ResearchCraftingLogic(building, "startResearch", "startCraftingResearch")
{
    m_data.Serialise("research_level", level.TrainingLevel);
    m_data.Serialise("cost", level.m_researchCost);
    building._StartResearch(level.TrainingLevel, Now() + level.m_researchTime);
    PlayerData::GetResources()->_SpendResources(level.m_researchCost);
}
