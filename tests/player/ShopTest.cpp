// The black market, offers, events and daily rewards.
#include "foundation/storage/PerPlayerPrefs.h"
#include "gamedata/settings/ClientTweakParams.h"
#include "gamedata/shop/DailyRewardParams.h"
#include "gamedata/shop/IapParams.h"
#include "gamedata/TableHooks.h"
#include "Player.h"
#include "player/shop/BlackMarketData.h"
#include "player/shop/PlayerOffers.h"
#include "ui/screens/FEScreenManager.h"
#include <gtest/gtest.h>

static constexpr double START = Player::START, HOUR = 3600;

class PlayersShop : public testing::Test {
protected:
    PlayersShop()
    {
        ZT::PerPlayerPrefs::SetPlayerIdSource([] { return 7; });
        TableHooks::Current().m_isTextureLocal = [](auto&) { return true; };
        m_player.m_world.Create("screens").Add<ZT::FEScreenManager>();
        m_player.m_world.Create("OfferScreen").Add<ZT::FEScreen>();
        m_player.m_world.Step(0.01);
        IapParams::Instance()->SetListing("offer_garage", {}); // the store hasn't got it
    }
    void PushOffers(const char* list) { m_player.Push("setOffers", fmt::format(fmt::runtime(list), START, START + 100 * HOUR)); }
    int Next()
    {
        const auto offer = m_offers->GetNextUnseenOffer();
        return offer ? offer->m_id : 0;
    }

    Player m_player;
    PlayerOffers* m_offers = PlayerData::GetOffers();
    BlackMarketData* m_market = PlayerData::GetBlackMarket();
};

TEST_F(PlayersShop, BlackMarketIsNewUntilItWasSeen)
{
    EXPECT_TRUE(m_market->HasUnseenItems()) << "nothing was rolled yet";
    EXPECT_FALSE(m_market->IsEventActive());
    const std::string push = fmt::format(R"({{"blackmarket_ts":{},"event_ts":{},"event_store":{{"event_1:recruits:8":2}},
        "blackmarket_store":{{"slot_3:recruits:8":5,"slot_1:plaster:15":3,"slot_2:gone:8":1,"recruits":1}}}})",
                                         int(START + 100), int(START + 50));
    m_player.Push("setBlackMarket", push);
    const auto& items = m_market->BlackMarketStore.GetItems();
    ASSERT_EQ(items.size(), 2u);
    EXPECT_EQ(items[0]->SlotId + " " + items[0]->ItemId, "slot_1 plaster:15");
    EXPECT_EQ(items[1]->Stock, 5);
    EXPECT_TRUE(m_market->IsEventActive());

    m_market->BlackMarketStore.RecordSeen();
    EXPECT_TRUE(m_market->HasUnseenItems()) << "the event";
    m_market->EventStore.RecordSeen();
    const auto first = items[0];
    m_player.Push("setBlackMarket", push);
    EXPECT_FALSE(m_market->HasUnseenItems());
    EXPECT_EQ(m_market->BlackMarketStore.GetItems()[0], first) << "what a screen shows stays the same item";
    m_player.Wait(104);
    EXPECT_FALSE(m_market->HasUnseenItems());
    m_player.Wait(2);
    EXPECT_TRUE(m_market->HasUnseenItems()) << "the next roll is due";

    m_player.Push("setBlackMarket", "{}");
    EXPECT_TRUE(m_market->EventStore.GetItems().empty());
    EXPECT_EQ(m_market->EventStore.ExpireTs(), int(START + 50));
}

TEST_F(PlayersShop, OffersShowWhileTheyCanBeBought)
{
    PushOffers(
        R"({{"offers":[{{"id":1,"def_id":"starter","start_time":{0},"finish_time":{1}}},{{"id":2,"def_id":"garage","finish_time":{1}}},
        {{"id":3,"def_id":"starter","finish_time":{0}}},{{"id":4,"def_id":"starter","finish_time":{1},"district":2}},{{"id":5,"def_id":"gone","finish_time":{1}}}]}})");
    m_player.Wait(1);
    const auto ids = [this](int district) {
        std::string text;
        for (const auto& offer : m_offers->GetActiveOffers(true, district)) text += std::to_string(offer->m_id);
        return text;
    };
    EXPECT_EQ(ids(-1), "1") << "the product of 2 is not for sale, 3 is over, nobody knows 5";
    EXPECT_EQ(ids(2), "4");
    TableHooks::Current().m_isTextureLocal = [](auto&) { return false; };
    EXPECT_EQ(ids(-1), "");
    EXPECT_EQ(m_offers->GetActiveOffers(false, -1).size(), 1u);
}

TEST_F(PlayersShop, AnOfferPopsUpAgainAfterAWhile)
{
    const char* both = R"({{"offers":[{{"id":1,"def_id":"starter","finish_time":{1}}},{{"id":2,"def_id":"starter","finish_time":{1}}}]}})";
    const char* second = R"({{"offers":[{{"id":2,"def_id":"starter","finish_time":{1}}}]}})";
    ClientTweakParams& tweaks = *ClientTweakParams::Instance();
    tweaks.m_hoursToReshowOffer = 0.5f;
    tweaks.m_persistOfferSeenTimers = true;
    PushOffers(both);
    EXPECT_EQ(Next(), 1);
    m_offers->MarkOfferSeen(1);
    m_offers->MarkOfferSeen(2);
    m_player.Wait(20 * 60);
    EXPECT_EQ(Next(), 0);

    PlayerOffers nextLogin;
    m_offers = &nextLogin;
    PushOffers(second);
    EXPECT_EQ(Next(), 0) << "stored";
    PushOffers(both);
    EXPECT_EQ(Next(), 0);
    ZT::PerPlayerPrefs::SetString("offer_ts", "?");
    PushOffers(both);
    EXPECT_EQ(Next(), 1);
    m_offers->MarkOfferSeen(1), m_offers->MarkOfferSeen(2);
    m_player.Wait(40 * 60);
    EXPECT_EQ(Next(), 1);
    nextLogin.Destroy();
}

TEST_F(PlayersShop, EventsPopUpNowAndThen)
{
    m_player.Push("setHeroOfTheMonth", R"({"hero_id":"reef","offer_id":"starter","finish_ts":1900000000,"screen_data":{"a":1}})");
    m_player.Push("setHeroOfTheMonth", "{}");
    ASSERT_TRUE(m_offers->GetHeroOfTheMonth()) << "the offer stays";
    EXPECT_EQ(m_offers->GetHeroOfTheMonth()->m_heroId, "");
    EXPECT_FALSE(m_offers->GetHeroOfTheMonth()->IsActive());
    EXPECT_TRUE(m_offers->ShowHeroOfTheMonth());
    EXPECT_FALSE(m_offers->ShowHeroOfTheMonth());

    EXPECT_FALSE(m_offers->GetContextualEventData());
    m_player.Push("setContextualEvent", R"({"id":"a"})");
    EXPECT_TRUE(m_offers->ShowContextualEventPopup());
    m_player.Wait(HOUR);
    EXPECT_FALSE(m_offers->ShowContextualEventPopup());
    m_player.Push("setContextualEvent", R"({"id":"b"})");
    EXPECT_TRUE(m_offers->ShowContextualEventPopup()) << "another one doesn't wait";
    m_offers->Login();
    EXPECT_FALSE(m_offers->ShowContextualEventPopup());

    m_player.Push("setSummonEvent", fmt::format(R"({{"def_id":"x","start_ts":{},"finish_ts":{}}})", START + 2 * HOUR, START + 3 * HOUR));
    EXPECT_FALSE(m_offers->GetActiveSummonEvent());
    m_player.Wait(1.5 * HOUR);
    EXPECT_TRUE(m_offers->GetActiveSummonEvent());
}

TEST_F(PlayersShop, DailyRewardsEndWithTheLadder)
{
    auto& ladder = *DailyRewardParams::Instance();
    const int last = int(ladder.m_rewardDefinitions.size()) - 1;
    m_player.Push("setDailyReward", fmt::format(R"({{"daily_reward":{},"daily_reward_ts":{}}})", last - 1, START + 10));
    m_player.Push("setPlayerCampaign", R"({"campaign":4})");
    EXPECT_FALSE(m_offers->IsDailyRewardActive());
    m_player.Push("setPlayerCampaign", R"({"campaign":5})");
    EXPECT_TRUE(m_offers->IsDailyRewardActive());
    EXPECT_FALSE(m_offers->HasDailyRewardToCollect());
    m_player.Wait(10);
    EXPECT_TRUE(m_offers->HasDailyRewardToCollect());

    int index = 0;
    double time = 0;
    m_offers->_CollectDailyReward();
    m_offers->GetDailyRewardData(index, time);
    EXPECT_EQ(index, last);
    EXPECT_NEAR(time, START + 10 + 24 * HOUR * ladder.m_rewardDefinitions.back()->m_days, 0.1);
    m_offers->_CollectDailyReward();
    m_offers->GetDailyRewardData(index, time);
    EXPECT_EQ(time, -1);
    EXPECT_FALSE(m_offers->IsDailyRewardActive());
}
