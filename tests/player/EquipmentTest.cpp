#include "gamedata/heroes/LevelingParams.h"
#include "Player.h"
#include "player/items/EquipmentData.h"
#include <gtest/gtest.h>

using ItemPtr = EquipmentData::ItemPtr;

class Equipment : public testing::Test {
protected:
    Equipment()
    {
        RarityDefinition rare;
        rare.m_rarity = eRarity::Rare;
        rare.m_maxLevelPerAscension = {9, 19, 29};
        rare.m_teamCostPerAscension = {1, 2, 3};
        rare.m_xpLevelParamsPerAscension.assign(3, {0, 0, 10}); // 10 for each level
        rare.m_ascensionCostRed.resize(2);
        rare.m_ascensionCostRed[1].SetResource(eResourceType::metal, 70);
        rare.m_ascensionCostRed[1].SetResource(eResourceType::cash, 500);
        rare.m_xpFeedPowerBase = 11, rare.m_xpFeedPowerGradient = 1;
        rare.CalculateXpValues();
        RarityDefinition common;
        common.m_maxLevelPerAscension = {3};
        common.m_xpLevelParamsPerAscension = {{0, 10, 10}}; // 10, 20, 30
        common.m_feedCostBase = 5, common.m_feedCostGradient = 2;
        common.CalculateXpValues();
        LevelingParams& table = *LevelingParams::Instance();
        table.m_rarityDefs = {std::make_shared<RarityDefinition>(common), std::make_shared<RarityDefinition>(rare)};
        table.m_xpFeedPowerSameColorBonus = 10;
        m_player.Push("setHeroEquipment",
                      R"({"items":{"e1":{"d":"gloves_common"},"e2":{"d":"gloves_rare","a":1,"x":40},"e3":{"d":"gloves_common"},
            "e4":{"d":"gloves_uncommon"},"e5":{"d":"gone","x":7}},"slots":{"h1":["e2",""],"h2":["e1"]}})");
    }
    ItemPtr Get(const char* uid) { return m_equipment.GetItem(uid); }
    std::string Owned()
    {
        std::string uids;
        for (const ItemPtr& item : m_equipment.GetAllItems()) uids += item->m_id + " ";
        return uids;
    }

    Player m_player;
    EquipmentData& m_equipment = *PlayerData::GetHeroEquipment();
};

TEST_F(Equipment, GrowsByTheCurveOfItsRarity)
{
    const struct {
        int xp, level;
        bool isMax;
        int since;
    } cases[] = {{0, 1, false, 0}, {10, 2, false, 0}, {59, 3, false, 29}, {60, 3, false, 30}, {61, 3, true, 30}};
    for (const auto& one : cases) {
        Get("e1")->m_xp = one.xp;
        EXPECT_EQ(Get("e1")->GetLevel(), one.level) << one.xp;
        EXPECT_EQ(Get("e1")->IsMaxLevel(), one.isMax) << one.xp;
        EXPECT_EQ(Get("e1")->GetXpSinceLevelUp(), one.since) << one.xp;
    }
    EXPECT_EQ(Get("e1")->GetCashCostPerFeeder(), 5 + 2 * 2);

    const EquipmentData::Item& rare = *Get("e2"); // level 5 after an ascension of 9 levels: 15 of 60
    EXPECT_EQ(rare.GetLevelString(), "5");
    EXPECT_FLOAT_EQ(rare.GetEffectStat(), 14 + 50 * 14 / 59.f);
    EXPECT_EQ(rare.GetFeederXpPower(eElement::Blue), 25);
    EXPECT_EQ(rare.GetFeederXpPower(eElement::Red), 27) << "half a point goes to the even neighbour";
}

TEST_F(Equipment, PaysForAnAscension)
{
    const ItemPtr rare = Get("e2");
    const MultiCollection cost = rare->GetAscensionCost(eElement::Red);
    EXPECT_EQ(cost.GetResourceCost(eResourceType::cash), 500);
    EXPECT_FALSE(cost.HasResource(eResourceType::metal));
    ASSERT_EQ(cost.m_equipmentItems.size(), 3u);
    EXPECT_EQ(cost.m_equipmentItems[2].m_equipmentType, "gloves_rare");
    EXPECT_FALSE(m_equipment.CanAfford(cost, rare.get())) << "it can't pay for itself";
    EXPECT_TRUE(m_equipment.CanAfford(cost, nullptr));
    m_equipment._SpendEquipment(cost, rare.get());
    EXPECT_EQ(Owned(), "e2 e3 e5 ");
}

TEST_F(Equipment, TakesWhatTheServerTells)
{
    EXPECT_EQ(m_equipment.GetSlots("h1"), (EquipmentData::Uids{"e2", ""}));
    EXPECT_EQ(Get("e5")->GetEffectStat(), 0) << "nobody knows it any more";
    m_equipment.DeleteSlots("h1");
    EXPECT_TRUE(m_equipment.GetSlots("h1").empty());
    EXPECT_ANY_THROW(m_player.Push("setHeroEquipment", R"({"items":{"e9":{"d":"gloves_rare"}},"slots":{"h1":"e9"}})"));
    EXPECT_EQ(Owned(), "e1 e2 e3 e4 e5 ") << "nonsense changes nothing";
    m_player.Push("setHeroEquipment", R"({"items":{"e9":{"d":"gloves_rare"}}})");
    EXPECT_EQ(Owned(), "e9 ");
    EXPECT_TRUE(m_equipment.GetSlots("h2").empty());
}
