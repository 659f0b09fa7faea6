#include "engine/core/Json.h"
#include "engine/core/World.h"
#include "engine/storage/Preferences.h"
#include "foundation/codecs/Encryption.h"
#include "gamedata/shop/BlackMarketItemParams.h"
#include "gamedata/shop/BlackMarketSlotParams.h"
#include "gamedata/shop/DailyRewardParams.h"
#include "gamedata/shop/HiddenRewardParams.h"
#include "gamedata/shop/IapParams.h"
#include <gtest/gtest.h>

using engine::ReadJson, engine::Value, engine::WriteJson, engine::World;

namespace {

class ShopTables : public testing::Test {
protected:
    template <class T> T& Add() { return m_world.Create("table").Add<T>(); }
    int Errors() { return m_world.GetLog().Count(engine::eLog::Error); }
    World m_world;
};

}

TEST_F(ShopTables, BlackMarketItemsTravelInGroups)
{
    auto& table = Add<BlackMarketItemParams>();
    table.ReadGameData(ReadJson(R"({
        "refresh_gems": 25, "slot_definitions": {"one": {"id": "one", "score": 90, "level": 8, "vip": true}},
        "event_definitions": {"fair": {"id": "fair", "theme": "moon", "name": "N", "message": "M"}},
        "items": {
            "parts": [{"group": "parts", "level": 10, "stock": 2, "item": {"p2_1": 1, "cash": 5}, "cost": {"cash": 90}},
                      {"group": "parts", "level": 20, "category": "new"}],
            "fuel": [{"group": "fuel", "level": 1, "cost": {}}]}})"));
    EXPECT_EQ(table.GetItemDefinition("parts:10")->m_item.m_items[0].m_resourceType, eResourceType::p2_1);
    EXPECT_EQ(table.GetItemDefinition("parts:20")->m_category, "new");
    EXPECT_EQ(table.GetEventDefinition("fair")->m_theme, "moon");
    for (const auto& [item, slot, isThere] : {std::tuple("fuel:1", "one", true), {"fuel:2", "one", false}, {"fuel:1", "two", false}})
        EXPECT_EQ(table.HasDefinitions(item, slot), isThere) << item << " " << slot;
    EXPECT_EQ(table.GetSlotSortingScore("one"), 90);
    EXPECT_EQ(Errors(), 0);
    EXPECT_EQ(table.GetSlotSortingScore("two"), 0);
    EXPECT_EQ(Errors(), 1);

    std::string written;
    const Value items = table.WriteGameData()["items"];
    for (const auto [group, list] : items.Entries())
        for (const Value& item : list.Items()) written += fmt::format("{}:{} ", group, item["level"].AsInt());
    EXPECT_EQ(written, "parts:20 parts:10 fuel:1 ") << "the highest level first";

    table.ReadGameData(ReadJson("{}"));
    EXPECT_EQ(table.m_refreshGems, 25);
    EXPECT_TRUE(table.m_itemDefinitions.empty());
}

TEST_F(ShopTables, ProductsAreForSaleOnceTheStoreSaysSo)
{
    auto& table = Add<IapParams>();
    const char* products = R"({"iaps": [{"id": "small"}, {"id": "large", "purchase_type": "SPECIAL_OFFER", "gems": 50, "ref_price": 3}],
        "subscriptions": [{"id": "month", "purchase_type": 7}, {"id": "week", "type": "drop", "gems": 5}]})";
    table.ReadGameData(ReadJson(products));
    const auto small = table.GetIap("small");
    EXPECT_EQ(std::pair(small->m_purchaseType, small->m_referencePrice), std::pair(ePurchaseType::RESOURCE_PACK, 0.99f));
    EXPECT_EQ(std::pair(small->m_available, small->m_localisedPrice), std::pair(false, std::string("$5.99")));
    EXPECT_EQ(table.GetSubscriptionByType("vip")->m_id, "month");
    EXPECT_EQ(table.GetSubscriptionByID("week")->m_gems, 5);
    EXPECT_EQ(table.GetSubscriptionByID("vip"), nullptr);
    EXPECT_EQ(table.WriteGameData()["subscriptions"][size_t(1)]["purchase_type"].AsText(), "SUBSCRIPTION");

    table.SetListing("large", {.m_name = "Large", .m_localisedPrice = "3 keys", .m_available = true});
    for (const char* when : {"at once", "after a push"}) {
        const auto large = table.GetIap("large");
        EXPECT_EQ(std::tuple(large->m_available, large->m_localisedPrice, large->m_gems), std::tuple(true, std::string("3 keys"), 50))
            << when;
        EXPECT_FALSE(table.GetIap("small")->m_available) << when;
        table.ReadGameData(ReadJson(products));
    }
    table.ReadGameData(ReadJson(R"({"enable_iaps": false})"));
    EXPECT_EQ(table.GetIap("large"), nullptr);
    EXPECT_TRUE(table.m_iaps.empty());
}

TEST_F(ShopTables, TheDailyRewardsEnd)
{
    auto& table = Add<DailyRewardParams>();
    table.ReadGameData(ReadJson(R"({"definitions": [{"rewards": {"cash": 5}}, {"days": 2, "rewards": {"gems": 1}}]})"));
    EXPECT_EQ(table.m_startAfterMission, 4);
    EXPECT_EQ(table.GetDefinition(1)->m_days, 2);
    for (int index : {-1, 2}) EXPECT_EQ(table.GetDefinition(index), nullptr);
}

TEST_F(ShopTables, HiddenRewardsStayWithTheServer)
{
    auto& table = Add<HiddenRewardParams>();
    table.m_events = {{"hunt", {{"mission_3", "gems", 5}}}};
    const std::string written = R"({"events":{"hunt":{"event_id":"hunt","rewards":[{"mission_id":"mission_3","reward_type":"gems",)"
                                R"("reward_num":5}]}}})";
    EXPECT_EQ(WriteJson(table.WriteGameData()), written);
    const std::string data = Encryption::Compress(R"({"events": {}, "segment": 0, "cohort": ""})");
    table.ReadEncryptedGameData(Value::NewObject({{"version", 5}, {"data", data}}), true);
    EXPECT_EQ(WriteJson(table.WriteGameData()), written);
    EXPECT_EQ(table.GetGameDataVersion(), -1);
    EXPECT_EQ(engine::Preferences::Current().GetText("GameData:hidden_rewards"), "");
    EXPECT_EQ(Errors(), 1);
}
