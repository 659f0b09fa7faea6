#include "gamedata/base/BaseParams.h"
#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "foundation/serialiser/DictWriter.h"
#include <gtest/gtest.h>

using enum eBuildingType;

class BaseTable : public testing::Test {
protected:
    void Read(const std::string& buildings) { m_base.ReadGameData(engine::ReadJson("{\"buildings\": " + buildings + "}")); }

    engine::World m_world;
    BaseParams& m_base = m_world.Create("tables").Add<BaseParams>();
};

static const std::string STRONGHOLD = R"("stronghold": {"upgrades": [{"time": 5}, {"time": 15}], "levels": [
    {"max_buildings": {"cash_farm": 1}, "plots": 3}, {"max_buildings": {"cash_farm": 2, "forge": 1}, "plots": 5}]})";

TEST_F(BaseTable, TheStrongholdAllowsBuildings)
{
    Read("{" + STRONGHOLD + "}");
    for (const auto [type, unlocked, atFirst, atTop] :
         {std::tuple(cash_farm, 0, 1, 2), {forge, 1, 0, 1}, {scrapyard, 0, 0, 0}, {stronghold, 0, 0, 0}}) {
        EXPECT_EQ(m_base.GetStrongholdLevelForTypeUnlock(type), unlocked) << int(type);
        EXPECT_EQ(m_base.GetMaxBuildingsAtLevel(0, type), atFirst) << int(type);
        EXPECT_EQ(m_base.GetMaxBuildingsAtLevel(99, type), atTop) << int(type);
    }
    EXPECT_EQ(engine::WriteJson(m_base.WriteGameData()["buildings"]["stronghold"]["levels"][size_t(1)]),
              R"({"max_buildings":{"stronghold":0,"cash_farm":2,"metal_farm":0,"cash_store":0,"metal_store":0,"recruits_store":0,)"
              R"("training_camp":0,"forge":1,"scrapyard":0},"plots":5})");
    EXPECT_THROW(m_base.GetMaxBuildingsAtLevel(-1, forge), std::exception);
    EXPECT_THROW(m_base.GetBuildingDefinition(NUM), std::exception);
}

TEST_F(BaseTable, ANewCopyIsReadInPlace)
{
    const BuildingDefinition& farm = m_base.GetBuildingDefinition(cash_farm);
    EXPECT_EQ(farm.MaxLevel(), -1);
    Read("{" + STRONGHOLD +
         R"(, "cash_farm": {"upgrades": [{"cost": {"metal": 7}, "time": 100}, {"time": 20}]}, "forge": {"upgrades": [{"time": 1000}]}})");
    const auto held = farm.m_upgrades[0];
    EXPECT_EQ(farm.MaxLevel(), 1);
    EXPECT_EQ(m_base.TotalBaseBuildTime(), 20 + 2 * 120 + 1000);

    Read(R"({"cash_farm": {"upgrades": [{"time": 1}]}})");
    EXPECT_EQ(farm.MaxLevel(), 0);
    EXPECT_EQ(m_base.TotalBaseBuildTime(), 20 + 2 * 1 + 1000);
    EXPECT_EQ(held->m_cost.GetResourceCost(eResourceType::metal), 7) << "whoever holds a step keeps it";

    EXPECT_THROW(Read(R"({"stronghold": {"levels": []}})"), std::exception);
}

TEST_F(BaseTable, TheResourceTellsTheBuilding)
{
    Read("{" + STRONGHOLD + R"(, "cash_farm": {"resource_type": "cash", "levels": [{"farm_rate": 10, "capacity": 100}]},
        "metal_farm": {"resource_type": "metal"}, "scrapyard": {"resource_type": "cubes", "levels": [{"farm_rate": 3600, "capacity": 5, "storage": 9}]},
        "cash_store": {"resource_type": "cash"}, "metal_store": {"resource_type": "metal"}, "recruits_store": {"resource_type": "recruits"}})");
    for (int type = 0; type < int(NUM); ++type)
        EXPECT_EQ(m_base.GetBuildingDefinition(eBuildingType(type)).GetBuildingType(), eBuildingType(type));
    EXPECT_EQ(m_base.m_cashFarm.GetLevel(0)->FillTimeSeconds(), 36000);
    EXPECT_EQ(m_base.m_scrapyard.GetLevel(0)->FillTimeSeconds(), 5);
    EXPECT_EQ(m_base.m_scrapyard.GetLevel(-1), nullptr) << "it is being built";
    EXPECT_THROW(m_base.m_cashFarm.GetLevel(1), std::exception);

    const int errors = engine::Log::Current().Count(engine::eLog::Error);
    Read(R"({"cash_store": {"resource_type": "gems"}})");
    EXPECT_EQ(engine::Log::Current().Count(engine::eLog::Error), errors + 1);
    EXPECT_EQ(m_base.m_cashStore.GetBuildingType(), cash_store) << "as it was";
}

TEST_F(BaseTable, LevelsOfProductionAreNumbered)
{
    Read("{" + STRONGHOLD + R"(, "training_camp": {"levels": [{}, {"training_cost": {"cash": 4}, "hero_icon": "bea"}]},
        "forge": {"levels": [{}, {"crafted_item": "b1_2"}, {}], "other_items": [{"training_level": 5, "crafting_time": 30}], "max_crafting_cap": [2, 4]}})");
    EXPECT_EQ(m_base.m_forge.GetLevelCount(), 3);
    for (const auto [index, number, minimum, item] :
         {std::tuple(1, 1, 1, eResourceType::b1_2), {2, 2, 2, eResourceType::NUM}, {5, 5, 0, eResourceType::NUM}}) {
        const auto level = m_base.m_forge.GetLevel(index);
        EXPECT_EQ(level->TrainingLevel, number);
        EXPECT_EQ(level->MinBuildingLevel(), minimum);
        EXPECT_EQ(level->ResearchType(), eResearchType::Crafting);
        EXPECT_EQ(std::static_pointer_cast<const ForgeDefinition::Level>(level)->m_craftedItem, item);
    }
    EXPECT_EQ(m_base.m_forge.GetLevel(4), nullptr);
    const auto trained = m_base.m_trainingCamp.GetLevel(1);
    EXPECT_EQ(trained->MinBuildingLevel(), 1);
    EXPECT_EQ(trained->m_trainingCost.GetResourceCost(eResourceType::cash), 4);
    EXPECT_THROW(m_base.m_trainingCamp.GetLevel(2), std::exception);
}
