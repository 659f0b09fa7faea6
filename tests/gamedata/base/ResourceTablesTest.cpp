#include "engine/core/Json.h"
#include "engine/core/World.h"
#include "foundation/Assert.h"
#include "foundation/text/Localization.h"
#include "gamedata/base/BaseParams.h"
#include "gamedata/base/EconomyParams.h"
#include "gamedata/base/ResourceParams.h"
#include "gamedata/missions/MissionParams.h"
#include <gtest/gtest.h>

using engine::ReadJson;

TEST(Economy, WhatGemsBuy)
{
    engine::World world;
    EconomyParams& economy = world.Create("tables").Add<EconomyParams>();
    using enum eResourceType;
    EXPECT_THROW(economy.GetGemsCostToBuyResource(cash, 1), std::exception) << "nothing is free before the table is read";
    economy.ReadGameData(ReadJson(R"({"cash_per_gem": 100, "metal_per_gem": 40, "gem_skip_costs": [
        {"timer": "ForgeUpgrade", "gems_per_min": 2}, {"timer": "ChestCooldown", "gems_per_min": 0.2}, {"timer": "ForgeUpgrade", "gems_per_min": 9}]})"));

    using eTimer = EconomyParams::eTimerType;
    for (const auto [timer, seconds, gems] : {std::tuple(eTimer::ForgeUpgrade, 90.f, 3),
                                              {eTimer::ForgeUpgrade, 91.f, 4},
                                              {eTimer::ChestCooldown, 300.f, 1}, // in doubles it would be 2
                                              {eTimer::HouseUpgrade, 61.f, 2},
                                              {eTimer::HouseUpgrade, 0.f, 0}})
        EXPECT_EQ(economy.GetGemsCostToSkip(timer, seconds), gems) << int(timer) << " " << seconds;
    EXPECT_THROW(economy.GetGemsCostToSkip(eTimer::HouseUpgrade, std::numeric_limits<float>::infinity()), std::exception);

    for (const auto [type, amount, gems, amountForGems] : {std::tuple(cash, 250, 3, 300), {metal, 80, 2, 80}, {recruits, 5, 0, 0}}) {
        EXPECT_EQ(economy.GetGemsCostToBuyResource(type, amount), gems);
        EXPECT_EQ(economy.GetResourceAmountForGems(type, gems), amountForGems);
    }
}

TEST(Economy, EveryBuildingHasItsTimer)
{
    engine::World world;
    EconomyParams& economy = world.Create("tables").Add<EconomyParams>();
    int price = 1;
    for (const auto [building, timer] : {std::pair(eBuildingType::stronghold, "StrongholdUpgrade"),
                                         {eBuildingType::cash_farm, "CashFarmUpgrade"},
                                         {eBuildingType::metal_farm, "MetalFarmUpgrade"},
                                         {eBuildingType::cash_store, "CashStorageUpgrade"},
                                         {eBuildingType::metal_store, "MetalStorageUpgrade"},
                                         {eBuildingType::recruits_store, "HouseUpgrade"},
                                         {eBuildingType::training_camp, "TrainingCampUpgrade"},
                                         {eBuildingType::forge, "ForgeUpgrade"},
                                         {eBuildingType::scrapyard, "ScrapyardUpgrade"}}) {
        economy.ReadGameData(ReadJson(fmt::format(R"({{"gem_skip_costs": [{{"timer": "{}", "gems_per_min": {}}}]}})", timer, ++price)));
        EXPECT_EQ(economy.GetGemsCostToSkipBuildingUpgrade(building, 60), price) << timer;
        EXPECT_EQ(economy.GetGemsCostToSkipBuildingUpgrade(eBuildingType(12), 60), 1);
    }
}

class ItemTexts : public testing::Test {
protected:
    ItemTexts()
    {
        ZT::Localization::Set(
            "en",
            std::string("TEXT_LocationDesc_Rare=rare\nTEXT_LocationDesc_Common=everywhere\n"
                        "TEXT_LocationDesc_Starting=from {0}-{1}\nTEXT_LocationDesc_Increased=often\nTEXT_SeasonProvince={0}/{1}\n"
                        "TEXT_LocationDesc_CommonAscColor=for {0}\nTEXT_LocationDesc_RareAscColor=top {0}\nTEXT_Colour_Red_Plural=reds\n"
                        "TEXT_LocationDesc_CommonAscAllColors=for all\nTEXT_LocationDesc_RareAscAllColors=top all\n"
                        "TEXT_LocationDesc_Crafting=makes\n"),
            false);
        ZT::Assert::SetReporter([this](auto) { ++m_reports; });
    }
    std::string Location(const std::string& fields)
    {
        m_items.ReadGameData(ReadJson(R"({"crafting_items": [{"id": "c1_1", )" + fields + "}]}"));
        return m_items.GetItemDef(eResourceType::c1_1)->GetLocationDesc();
    }
    std::string Usage(const std::string& list, const std::string& fields)
    {
        m_items.ReadGameData(ReadJson(R"({"asc_items": [], ")" + list + R"(": [{"id": "c1_1")" + fields + "}]}"));
        return m_items.GetItemDef(eResourceType::c1_1)->GetUsageDesc();
    }

    engine::World m_world;
    ResourceParams& m_items = m_world.Create("tables").Add<ResourceParams>();
    BaseParams& m_base = m_items.Owner().Add<BaseParams>();
    MissionParams& m_missions = m_items.Owner().Add<MissionParams>(); // names districts
    int m_reports = 0;
};

TEST_F(ItemTexts, WhereAnItemIsFound)
{
    EXPECT_EQ(Location(R"("rare": true, "loot_start_prov": "2-3")"), "rare");
    EXPECT_EQ(Location(R"("loot_start_prov": "1-1")"), "everywhere");
    EXPECT_EQ(Location(R"("loot_start_prov": "2-3", "loot_common_provs": ["3-1", "3-10"])"), "from 2-3\noften\n\n• 3/1\n• 3/10");
}

TEST_F(ItemTexts, WhatAnItemIsGoodFor)
{
    EXPECT_EQ(Usage("asc_items", R"(, "element": "Red")"), "for reds");
    EXPECT_EQ(Usage("asc_items", R"(, "element": "Red", "rare": true)"), "top reds");
    EXPECT_EQ(Usage("asc_items", R"(, "element": "Empty")"), "for all");
    EXPECT_EQ(Usage("asc_items", R"(, "rare": true)"), "top all");

    EXPECT_EQ(Usage("crafting_items", ""), "makes\n");
    EXPECT_EQ(m_reports, 1) << "nothing is made from it";
    std::string levels;
    for (const char* item : {"b1_1", "b1_2", "b1_3", "b1_4"})
        levels += fmt::format(R"({{"crafting_cost": {{"c1_1": 1}}, "crafted_item": "{}"}}, {{"crafting_cost": {{"c1_2": 1}}}},)", item);
    levels.pop_back();
    m_base.ReadGameData(ReadJson(R"({"buildings": {"stronghold": {"levels": [{}]}, "forge": {"levels": [)" + levels + "]}}}"));
    EXPECT_EQ(Usage("crafting_items", ""), "makes\n\n• TEXT_ResourceName_b1_4\n• TEXT_ResourceName_b1_3\n• TEXT_ResourceName_b1_2");
    EXPECT_EQ(m_reports, 1);
}
