#pragma once
// The player's base: its buildings, who is at work on them, and what has been researched. "setPlayerBase" replaces every record: whoever
// waits for something keeps type and index, and looks the building up when it is used.
#include "foundation/serialiser/BitField.h"
#include "player/base/BuilderData.h"
#include "player/base/BuildingData.h"
#include "player/base/FarmBuildingData.h"
#include "player/base/ResearchCraftingBuildingData.h"
#include "player/PlayerModel.h"
#include <array>
#include <limits>
#include <memory>
#include <vector>

class StoreDefinition;

class BaseData : public PlayerModel {
public:
    using eResearchType = ::eResearchType;
    using Building = std::shared_ptr<BuildingData>;
    using Buildings = std::vector<Building>;
    using Builder = std::shared_ptr<BuilderData>;
    using Builders = std::vector<Builder>;
    static constexpr double NEVER = std::numeric_limits<double>::max();

    BaseData();

    engine::Event<> m_baseUpdatedEvents;
    bool ForcePlayerToSkipBuildingTime = false; // nothing falls due by itself
    bool HideCollectAndUpgrade = false;
    int StorageFullSuggestionPlot = -1; // to which the screens lead after a full storage

    // Buildings
    int StrongholdLevel() const { return GetStronghold()->Level(); }
    const Building& GetStronghold() const { return m_buildings[0].front(); }
    const Buildings& GetAllBuildings() const { return m_allBuildings; } // the stronghold first, then by type
    const Buildings& GetBuildings(eBuildingType type) const { return m_buildings.at(size_t(type)); }
    Building GetBuilding(eBuildingType type, int index) const;
    template <class T> std::shared_ptr<T> GetBuilding(eBuildingType type, int index) const
    {
        return std::dynamic_pointer_cast<T>(GetBuilding(type, index));
    }
    Building GetBuildingInPlot(int plot) const;
    int GetAvailablePlotCount() const;
    int GetFirstEmptyPlot() const;                  // -1 when there is none
    int GetPlotToBuildOn(eBuildingType type) const; // its own one, or the first that is empty
    int GetPlotOf(eBuildingType type) const;        // where the first one stands, or can be built
    int GetNumBuildingsOfType(eBuildingType type, bool includeConstructing) const;
    int GetMaxBuildingLevel(eBuildingType type) const; // -1 without one

    // Who is at work
    Builder GetBuilder(const BuildingData& building) const;
    bool IsUpgrading(const BuildingData& building) const { return bool(GetBuilder(building)); }
    bool IsBuilding() const { return !m_builders.empty(); }
    const Builders& GetBuilders() const { return m_builders; }
    Builder GetNextBuilderToFinish() const;
    int GetMaxBuilders() const;
    int GetNumFreeBuilders() const;
    bool HasFreeBuilder() const { return GetNumFreeBuilders() > 0; }
    void CheckBuildingUpgrades(); // each frame while the base is seen: tells the server what has fallen due

    // What it holds and makes
    int GetMaxStorage(eResourceType resource) const; // the largest number for what isn't stored
    static int GetBuildingStorage(const StoreDefinition& def, const Buildings& buildings);
    float GetMaxFarmRate(eResourceType resource) const; // an hour
    static float GetBuildingFarmRate(const FarmDefinition& def, const Buildings& farms);
    Buildings GetStorageBuildings(eResourceType resource) const;
    float GetTotalBaseBuildTime() const; // seconds that went into it

    // Research
    const ZT::BitField& GetResearchBitField(eResearchType type) const;
    bool IsResearched(int level, eResearchType type) const;
    bool IsResarching(int level) const; // a training camp does

    // For requests, before the server answers
    void _CreateBuilding(const BuildingDefinition& definition, int plotIndex, double upgradeTS);
    void _StartBuildingUpgrade(BuildingData& building, double upgradeTS);
    void _FinishUpgrade(BuildingData& building);
    void _FinishUpgrade(const BuilderData& builder);
    void _CompleteResearch(int researchLevel, eResearchType type);

private:
    template <class... From> static Building NewBuilding(eBuildingType type, const From&... from); // of the class for that type
    void SetPlayerBase(ZT::DictReader& reader);
    void UpdateBuilding(ZT::DictReader& reader);
    void UpdateBuilder(ZT::DictReader& reader);
    void FindNextUpgrade();

    std::array<Buildings, size_t(eBuildingType::NUM)> m_buildings; // by type; there always is a stronghold
    Buildings m_allBuildings;
    ZT::BitField m_researchedTrainingLevels, m_researchedCraftingLevels;
    Builders m_builders;
    double m_nextUpgradeTS = NEVER, m_nextResearchTS = NEVER, m_nextCraftingResearchTS = NEVER;
};

namespace PlayerData {
BaseData* GetBase();
}
