// Requests about equipment, the black market and what is given daily.
#include "requests/ShopRequests.h"
#include "../player/Player.h"
#include "engine/core/Json.h"
#include "gamedata/base/EconomyParams.h"
#include "gamedata/shop/BlackMarketItemParams.h"
#include "player/PlayerResources.h"
#include "player/shop/PlayerOffers.h"
#include "requests/EquipmentRequests.h"
#include "Shown.h"
#include <gtest/gtest.h>

using engine::Value;
using enum eResourceType;

class ShopRequests : public testing::Test {
protected:
    ShopRequests()
    {
        m_player.Push("setPlayerLevel", R"({"level":20})");
        m_player.Push("setPlayerBase", R"({"stronghold":[{"plot":0,"level":5}],"cash_store":[{"plot":1,"level":5}]})");
        m_player.Push("setPlayerResources", R"({"gems":1000,"cash":20000,"daily_drop":5.5})");
        m_player.Push(
            "setHeroEquipment",
            R"({"items":{"e1":{"d":"gloves_rare"},"e2":{"d":"gloves_common"},"e3":{"d":"gloves_uncommon"},"e4":{"d":"gloves_rare"}}})");
    }
    int Owned(eResourceType type) const { return PlayerData::GetResources()->GetResource(type); }
    template <class T> static std::string BodyOf(T& request) { return engine::WriteJson(request.Body()); }

    Player m_player;
    EquipmentData& m_equipment = *PlayerData::GetHeroEquipment();
};

TEST_F(ShopRequests, EquipmentGrowsAtOnce)
{
    const auto item = m_equipment.GetItem("e1");
    const EquipmentData::Items feeders{m_equipment.GetItem("e2"), m_equipment.GetItem("e3")};
    const int power = feeders[0]->GetFeederXpPower(eElement::Red) + feeders[1]->GetFeederXpPower(eElement::Red);
    const int cost = item->GetCashCostPerFeeder() * 2;
    Shown<LevelUpEquipmentLogic> feed(*item, feeders);
    EXPECT_EQ(BodyOf(feed), fmt::format(R"({{"item_uid":"e1","feeder_uids":["e2","e3"],"client_cost":{{"cash":{}}}}})", cost));
    EXPECT_EQ(item->m_xp, power);
    EXPECT_EQ(Owned(cash), 20000 - cost);
    EXPECT_EQ(m_equipment.GetAllItems().size(), 2u);

    Shown<LevelUpEquipmentLogic> nothing(*item, EquipmentData::Items());
    EXPECT_EQ(BodyOf(nothing), R"({"item_uid":"e1","feeder_uids":[],"client_cost":{"cash":0}})");

    const MultiCollection price = item->GetAscensionCost(eElement::Red);
    Shown<AscendEquipmentLogic> ascend(*item);
    EXPECT_EQ(ascend.Body()["client_cost"]["equipment"].Size(), 3u);
    EXPECT_EQ(item->m_ascension, 1);
    EXPECT_EQ(item->m_xp, 0);
    EXPECT_EQ(Owned(cash), 20000 - cost - price.GetResourceCost(cash));
    EXPECT_EQ(m_equipment.GetAllItems(), EquipmentData::Items{item}) << "it took the other one of its kind";

    Shown<EditHeroEquipmentLogic> wear("h1", EquipmentData::Uids{"", "e1"});
    EXPECT_EQ(BodyOf(wear), R"({"hero_id":"h1","slot_items":["","e1"]})");
    EXPECT_EQ(m_equipment.GetSlots("h1"), (EquipmentData::Uids{"", "e1"}));
}

TEST_F(ShopRequests, TheBlackMarketSellsWhatItShows)
{
    m_player.Push("setBlackMarket", R"({"event_store":{"event_1:recruits:8":5},"event_ts":1800000100})");
    BlackMarketData& market = *PlayerData::GetBlackMarket();
    const auto item = market.EventStore.GetItems().at(0);
    const auto definition = BlackMarketItemParams::Instance()->GetItemDefinition(item->ItemId);
    const auto buy = std::make_shared<Shown<BuyBlackMarketItemLogic>>(item, market.EventStore);
    EXPECT_EQ(BodyOf(*buy), R"({"item_id":"recruits:8","slot_id":"event_1","store_type":"event","expire_ts":1800000100})");
    EXPECT_EQ(item->Stock, 5) << "not before it is sent";
    buy->Submit();
    EXPECT_EQ(item->Stock, 4);
    EXPECT_EQ(Owned(cash), 20000 - definition->m_cost.GetResourceCost(cash));
    EXPECT_EQ(Owned(recruits), definition->m_item.GetResourceCost(recruits));

    ResourceCollection price;
    price.SetResource(gems, 25);
    std::make_shared<RefreshBlackMarketLogic>(false, price)->Submit();
    EXPECT_EQ(Owned(gems), 1000);
    std::make_shared<RefreshBlackMarketLogic>(true, price)->Submit();
    EXPECT_EQ(Owned(gems), 975);
}

TEST_F(ShopRequests, GemsBuyAtLeastWhatIsMissing)
{
    const int before = Owned(cash), price = EconomyParams::Instance()->GetGemsCostToBuyResource(cash, 250);
    Shown<BuyResourceLogic> buy(cash, price);
    EXPECT_EQ(BodyOf(buy), fmt::format(R"({{"resource_type":"cash","gems":{}}})", price));
    EXPECT_EQ(Owned(gems), 1000 - price);
    EXPECT_GE(Owned(cash), before + 250);
}

TEST_F(ShopRequests, EachDayGivesSomething)
{
    using eFuelType = PlayerResources::eFuelType;
    EXPECT_GT(PlayerData::GetResources()->GetFuel(eFuelType::daily_drop), 0);
    CollectDailyDropLogic drop;
    EXPECT_EQ(PlayerData::GetResources()->GetFuel(eFuelType::daily_drop), 0);

    CollectSubscriptionLogic vip("vip"), unknown("?");
    EXPECT_EQ(Owned(gems), 1030);
    EXPECT_EQ(Owned(loot_tickets), 5);
    EXPECT_EQ(Owned(summon_tokens), 1);

    m_player.Push("setDailyReward", R"({"daily_reward":2,"daily_reward_ts":5.5})");
    const auto collect = std::make_shared<CollectDailyRewardLogic>(2, DailyRewardParams::Instance()->GetDefinition(2));
    collect->Submit();
    int next = 0;
    double time = 0;
    PlayerData::GetOffers()->GetDailyRewardData(next, time);
    EXPECT_EQ(next, 3);
    EXPECT_EQ(Owned(gems), 1060);
}
