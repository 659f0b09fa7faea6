#include "player/base/BaseData.h"
#include "foundation/Debug.h"
#include "foundation/serialiser/DictReader.h"
#include "gamedata/base/BaseParams.h"
#include "player/OwnRequests.h"
#include "player/PlayerData.h"
#include "player/PlayerSubscriptions.h"
#include "rules/BaseWork.h"
#include "server/GenericServerTransactionLogic.h"
#include "server/ServerTime.h"

using engine::EnumText, engine::EnumTable;
static constexpr int NUM_TYPES = int(eBuildingType::NUM);

BaseData::BaseData()
{
    m_buildings[0] = {NewBuilding(eBuildingType::stronghold)};
    m_allBuildings = m_buildings[0];
    Handle("setPlayerBase", &BaseData::SetPlayerBase);
    Handle("updateBuilding", &BaseData::UpdateBuilding);
    Handle("updateBuilder", &BaseData::UpdateBuilder);
}

template <class... From> BaseData::Building BaseData::NewBuilding(eBuildingType type, const From&... from)
{
    switch (type) {
    case eBuildingType::cash_farm:
    case eBuildingType::metal_farm:
    case eBuildingType::scrapyard: return std::make_shared<FarmBuildingData>(from...);
    case eBuildingType::training_camp: return std::make_shared<TrainingCampData>(from...);
    case eBuildingType::forge: return std::make_shared<ForgeData>(from...);
    default: return std::make_shared<BuildingData>(from...);
    }
}

void BaseData::SetPlayerBase(ZT::DictReader& reader)
{
    auto buildings = m_buildings; // nothing changes when something of it can't be read
    Builders builders = m_builders;
    ZT::BitField training = m_researchedTrainingLevels, crafting = m_researchedCraftingLevels;
    for (int number = 0; number < NUM_TYPES; ++number) {
        const eBuildingType type = eBuildingType(number);
        if (!reader.GetValue(EnumText(type)).IsList()) continue;
        Buildings read;
        reader.IterateArray(EnumText(type), [&](int index, ZT::DictReader* record) {
            read.push_back(NewBuilding(type));
            read.back()->Init(index, type);
            if (record) read.back()->Serialise(*record);
        });
        if (type == eBuildingType::stronghold) read.resize(1, buildings[0].front()); // there always is one
        buildings[size_t(number)] = std::move(read);
    }
    reader.Serialise("builders", builders);
    reader.Serialise("training_research", training);
    reader.Serialise("crafting_research", crafting);

    m_buildings = std::move(buildings), m_builders = std::move(builders);
    m_researchedTrainingLevels = std::move(training), m_researchedCraftingLevels = std::move(crafting);
    m_allBuildings.clear();
    for (const Buildings& ofOneType : m_buildings) m_allBuildings.insert(m_allBuildings.end(), ofOneType.begin(), ofOneType.end());
    FindNextUpgrade();
    const auto firstResearch = [this](eBuildingType type) {
        double first = NEVER;
        for (const Building& building : GetBuildings(type))
            if (const auto& camp = static_cast<const ResearchCraftingBuildingData&>(*building); camp.IsResearching())
                first = std::min(first, camp.ResearchFinishTime());
        return first;
    };
    m_nextResearchTS = firstResearch(eBuildingType::training_camp);
    m_nextCraftingResearchTS = firstResearch(eBuildingType::forge);
    m_baseUpdatedEvents();
}

void BaseData::FindNextUpgrade()
{
    m_nextUpgradeTS = NEVER;
    for (const Builder& builder : m_builders) m_nextUpgradeTS = std::min(m_nextUpgradeTS, builder->FinishTime());
}

void BaseData::UpdateBuilding(ZT::DictReader& reader)
{
    eBuildingType type = eBuildingType::NUM;
    int index = 0;
    reader.Serialise("type", type);
    reader.Serialise("index", index);
    if (const Building building = GetBuilding(type, index)) reader.Serialise("building", *building);
}

void BaseData::UpdateBuilder(ZT::DictReader& reader)
{
    int index = 0;
    reader.Serialise("index", index);
    if (size_t(index) >= m_builders.size()) return Debug::LogError(fmt::format("There is no builder {} to update", index));
    reader.Serialise("builder", *m_builders[size_t(index)]);
    FindNextUpgrade();
}

BaseData::Building BaseData::GetBuilding(eBuildingType type, int index) const
{
    if (size_t(type) >= m_buildings.size()) return nullptr;
    const Buildings& buildings = GetBuildings(type);
    return size_t(index) < buildings.size() ? buildings[size_t(index)] : nullptr;
}

BaseData::Building BaseData::GetBuildingInPlot(int plot) const { return FindRow(m_allBuildings, &BuildingData::PlotIndex, plot); }

int BaseData::GetAvailablePlotCount() const
{
    const auto& levels = BaseParams::Instance()->m_stronghold.m_levels;
    return levels.empty() ? 0 : levels[size_t(std::clamp(StrongholdLevel(), 0, int(levels.size()) - 1))]->m_plots;
}

int BaseData::GetFirstEmptyPlot() const
{
    for (int plot = 1; plot <= GetAvailablePlotCount(); ++plot)
        if (!GetBuildingInPlot(plot)) return plot;
    return -1;
}

int BaseData::GetPlotToBuildOn(eBuildingType type) const
{
    const auto& specialPlots = BaseParams::Instance()->m_specialPlots;
    const auto special = std::ranges::find(specialPlots, type, &BaseParams::SpecialPlot::m_buildingType);
    return special == specialPlots.end() ? GetFirstEmptyPlot() : special->m_plotIndex;
}

int BaseData::GetPlotOf(eBuildingType type) const
{
    const auto& standing = GetBuildings(type);
    return standing.empty() ? GetPlotToBuildOn(type) : standing.front()->PlotIndex();
}

int BaseData::GetNumBuildingsOfType(eBuildingType type, bool includeConstructing) const
{
    return int(
        std::ranges::count_if(GetBuildings(type), [&](const Building& building) { return includeConstructing || building->IsBuilt(); }));
}

int BaseData::GetMaxBuildingLevel(eBuildingType type) const
{
    int highest = -1;
    for (const Building& building : GetBuildings(type)) highest = std::max(highest, building->Level());
    return highest;
}

BaseData::Builder BaseData::GetBuilder(const BuildingData& building) const
{
    for (const Builder& builder : m_builders)
        if (builder->BuildingType() == building.BuildingType() && builder->BuildingIndex() == building.BuildingIndex()) return builder;
    return nullptr;
}

BaseData::Builder BaseData::GetNextBuilderToFinish() const
{
    if (m_builders.empty()) return nullptr;
    Builder next = m_builders.front();
    const double now = ServerTime::GetCurrentTimeInSeconds();
    for (const Builder& builder : m_builders)
        if (builder->FinishTime() > now && builder->FinishTime() < next->FinishTime()) next = builder;
    return next;
}

int BaseData::GetMaxBuilders() const { return BaseWork::GetBuilders(PlayerData::GetSubscriptions()->HasActiveSub("vip")); }

int BaseData::GetNumFreeBuilders() const
{
    const double now = ServerTime::GetCurrentTimeInSeconds();
    return GetMaxBuilders() - int(std::ranges::count_if(m_builders, [now](const Builder& builder) { return builder->FinishTime() > now; }));
}

void BaseData::CheckBuildingUpgrades()
{
    if (ForcePlayerToSkipBuildingTime) return;
    const double now = ServerTime::GetCurrentTimeInSeconds();
    if (now > m_nextUpgradeTS) {
        m_nextUpgradeTS = NEVER;
        Builders due;
        for (const Builder& builder : m_builders)
            if (builder->FinishTime() < now) due.push_back(builder);
        std::make_shared<FinishBuildingUpgradeLogic>(due)->Submit();
    }
    if (now > m_nextResearchTS) {
        m_nextResearchTS = NEVER;
        std::make_shared<GenericServerTransactionLogic>("finishResearch")->Submit();
    }
    if (now > m_nextCraftingResearchTS) {
        m_nextCraftingResearchTS = NEVER;
        std::make_shared<GenericServerTransactionLogic>("finishCraftingResearch")->Submit();
    }
}

static std::vector<int> LevelsOf(const BaseData::Buildings& buildings)
{
    std::vector<int> levels;
    for (const auto& building : buildings) levels.push_back(building->Level());
    return levels;
}

int BaseData::GetMaxStorage(eResourceType resource) const
{
    const eBuildingType store = BaseWork::GetStore(resource);
    if (store == eBuildingType::NUM) return BaseWork::GetStorage(resource, {});
    std::vector<int> levels;
    const double now = ServerTime::GetCurrentTimeInSeconds();
    for (const Building& building : GetBuildings(store)) {
        const Builder builder = GetBuilder(*building);
        const bool isDone = builder && builder->FinishTime() <= now; // which counts, though nobody has looked yet
        levels.push_back(building->Level() + int(isDone));
    }
    return BaseWork::GetStorage(resource, levels);
}

int BaseData::GetBuildingStorage(const StoreDefinition& def, const Buildings& buildings)
{
    return BaseWork::GetRoom(def, LevelsOf(buildings));
}

float BaseData::GetMaxFarmRate(eResourceType resource) const
{
    const BaseParams& base = *BaseParams::Instance();
    if (resource == eResourceType::metal) return GetBuildingFarmRate(base.m_metalFarm, GetBuildings(eBuildingType::metal_farm));
    if (resource == eResourceType::cash) return GetBuildingFarmRate(base.m_cashFarm, GetBuildings(eBuildingType::cash_farm));
    return 0;
}

float BaseData::GetBuildingFarmRate(const FarmDefinition& def, const Buildings& farms)
{
    float rate = 0;
    for (const Building& farm : farms)
        if (const auto level = farm->IsBuilt() ? def.GetLevel(std::min(farm->Level(), def.MaxLevel())) : nullptr) rate += level->m_farmRate;
    return rate;
}

BaseData::Buildings BaseData::GetStorageBuildings(eResourceType resource) const
{
    const eBuildingType store = BaseWork::GetStore(resource);
    if (store != eBuildingType::NUM) return GetBuildings(store);
    Debug::LogErrorCat("Unable to find storage buildings for ", EnumText(resource));
    return {};
}

float BaseData::GetTotalBaseBuildTime() const
{
    float seconds = 0;
    for (const Building& building : m_allBuildings) {
        const auto& upgrades = building->GetDefinition().m_upgrades;
        for (int step = 0; step < std::min(building->Level(), int(upgrades.size())); ++step)
            seconds += float(upgrades[size_t(step)]->m_upgradeTime);
    }
    return seconds;
}

const ZT::BitField& BaseData::GetResearchBitField(eResearchType type) const
{
    if (type == eResearchType::Crafting) return m_researchedCraftingLevels;
    if (type == eResearchType::Training) return m_researchedTrainingLevels;
    Debug::LogError(fmt::format("Unexpected research type: {}", int(type)));
    static const ZT::BitField NOTHING;
    return NOTHING;
}

bool BaseData::IsResearched(int level, eResearchType type) const { return GetResearchBitField(type).Get(level); }

bool BaseData::IsResarching(int level) const
{
    return std::ranges::any_of(GetBuildings(eBuildingType::training_camp), [level](const Building& camp) {
        return static_cast<const ResearchCraftingBuildingData&>(*camp).IsResearching(level);
    });
}

void BaseData::_CreateBuilding(const BuildingDefinition& definition, int plotIndex, double upgradeTS)
{
    const eBuildingType type = definition.GetBuildingType();
    if (type == eBuildingType::stronghold || type >= eBuildingType::NUM)
        return Debug::LogErrorCat("Unhandled building type=", EnumText(type));
    Buildings& buildings = m_buildings[size_t(type)];
    const int index = int(buildings.size());
    const Building building = NewBuilding(type, definition, index, plotIndex);
    building->_StartBuildingUpgrade(upgradeTS);
    buildings.push_back(building);
    m_allBuildings.push_back(building);
    m_builders.push_back(std::make_shared<BuilderData>(type, index, upgradeTS));
    m_baseUpdatedEvents();
}

void BaseData::_StartBuildingUpgrade(BuildingData& building, double upgradeTS)
{
    building._StartBuildingUpgrade(upgradeTS);
    m_builders.push_back(std::make_shared<BuilderData>(building.BuildingType(), building.BuildingIndex(), upgradeTS));
    m_baseUpdatedEvents();
}

void BaseData::_FinishUpgrade(BuildingData& building)
{
    const Builder builder = GetBuilder(building);
    if (!builder) return Debug::LogErrorCat("Nobody builds ", EnumText(building.BuildingType()));
    std::erase(m_builders, builder);
    building._FinishUpgrade(builder->FinishTime());
    const Buildings& cashFarms = GetBuildings(eBuildingType::cash_farm);
    if (!cashFarms.empty() && cashFarms.front().get() == &building && building.Level() == 0)
        static_cast<FarmBuildingData&>(building)._Collect(0); // the very first farm is full at once
    m_baseUpdatedEvents();
    PlayerData::Instance()->SendProgressionStats();
}

void BaseData::_FinishUpgrade(const BuilderData& builder)
{
    if (const Building building = GetBuilding(builder.BuildingType(), builder.BuildingIndex())) _FinishUpgrade(*building);
}

void BaseData::_CompleteResearch(int researchLevel, eResearchType type)
{
    (type == eResearchType::Crafting ? m_researchedCraftingLevels : m_researchedTrainingLevels).Set(researchLevel, true);
}
