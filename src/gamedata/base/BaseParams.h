#pragma once
// The table of the player's base: what each kind of building costs and brings.
#include "gamedata/base/ForgeDefinition.h"
#include "gamedata/base/ScrapyardDefinition.h"
#include "gamedata/base/StoreDefinition.h"
#include "gamedata/base/StrongholdDefinition.h"
#include "gamedata/base/TrainingCampDefinition.h"
#include "gamedata/GameTable.h"

class BaseParams : public GameTable<BaseParams> {
public:
    // A plot on which only one type of building may stand.
    struct SpecialPlot {
        int m_plotIndex = 0;
        eBuildingType m_buildingType = eBuildingType::NUM;

        void Serialise(ZT::DictSerialiser& serialiser);
    };
    // A newer copy of the table is read into the same definitions.
    StrongholdDefinition m_stronghold;
    PureFarmDefinition m_cashFarm, m_metalFarm;
    StoreDefinition m_cashStore, m_metalStore, m_recruitStore;
    TrainingCampDefinition m_trainingCamp;
    ForgeDefinition m_forge;
    ScrapyardDefinition m_scrapyard;
    std::vector<SpecialPlot> m_specialPlots;

    const BuildingDefinition& GetBuildingDefinition(eBuildingType type) const { return *m_definitions.at(size_t(type)); }
    int GetStrongholdLevelForTypeUnlock(eBuildingType type) const; // the first that allows one
    int GetMaxBuildingsAtLevel(int level, eBuildingType type) const;

    static int GetTotalBuildingTime(const BuildingDefinition& building); // from nothing to its highest level, in seconds
    float TotalBaseBuildTime() const { return m_totalBaseBuildTime; }    // of everything that the highest stronghold allows

    std::string_view GetGameDataId() const override { return "base"; }
    void Serialise(ZT::DictSerialiser& serialiser) override;
    void ReadGameData(const engine::Value& data) override;

private:
    const std::array<BuildingDefinition*, size_t(eBuildingType::NUM)> m_definitions{
        &m_stronghold, &m_cashFarm, &m_metalFarm, &m_cashStore, &m_metalStore, &m_recruitStore, &m_trainingCamp, &m_forge, &m_scrapyard};
    float m_totalBaseBuildTime = 0;
    static const bool g_described;
};
