// The shop and all gifts, by the pointer and against the game's own server.
#include "Agreement.h"
#include "app/GameManager.h"
#include "engine/core/Json.h"
#include "engine/storage/Files.h"
#include "engine/ui/graphics/Label.h"
#include "engine/ui/widgets/Toggle.h"
#include "gamedata/goals/AchievementParams.h"
#include "localserver/LocalServer.h"
#include "PlayedGame.h"
#include "player/PlayerResources.h"
#include "player/PlayerSubscriptions.h"
#include "player/shop/PlayerOffers.h"
#include "screens/shop/CannotAffordDialog.h"
#include "server/ServerTransactionController.h"
#include "ui/flow/FEFlowController.h"
#include "ui/screens/FEScreenManager.h"
#include <gtest/gtest.h>

using engine::Value;

namespace {

constexpr double DAY = 86400, WEDNESDAY = 1798027200; // at noon

// As if the machine's clock had shown it all along
void StartAt(GameRun& game, double utc)
{
    game.StopServer();
    game.GetWorld().GetClock().SetUtc(utc);
    game.StartServer();
}

// A player who has come some way: also to the tasks, if wished, and today's are done.
void Advance(const KeptPlayer& kept, bool hasTasks = false)
{
    const Value goals = Value::NewObject();
    {
        PlayedGame game(kept.m_folder, engine::ePicture::None);
        StartAt(game, WEDNESDAY);
        EXPECT_TRUE(game.PlayUntil(&GameRun::IsAtHome)) << game.Where();
        for (const auto& goal : AchievementParams::Instance()->m_tutorialGoals)
            goals.Set(engine::EnumText(goal.m_achievementId), goal.m_index + 1);
    }
    const std::string file = kept.m_folder + "/server/account-1.json";
    const Value account = engine::ReadJson(engine::ReadFile(file));
    account.Set("level", 15);
    account.Set("campaign", 12);
    account["resources"].Set("keys", 30);
    account["resources"].Set("gems", 500);
    account["chests"]["enemy_chest"].Set("count", 60);
    account["market"].Set("blackmarket_store", Value::NewObject({{"slot_1:plaster:8", 3}}));
    if (hasTasks) {
        account.Set("achievements", goals);
        for (const Value& task : account["tasks"]["daily_tasks"]["tasks"].Items())
            task.Contains("start") ? task.Set("start", -task["target"].ToInt32()) : task.Set("progress", task["target"]);
    }
    engine::WriteFile(file, engine::WriteJson(account));
}

class Customer : public PlayedGame {
public:
    explicit Customer(const std::string& folder) : PlayedGame(folder, engine::ePicture::None)
    {
        StartAt(*this, WEDNESDAY + 600);
        ServerTransactionController::SetLogMethod([this](std::string_view label, std::string_view name) {
            if (label.ends_with("SendTransaction")) ++m_requests[std::string(name)];
        });
    }
    static int Owned(eResourceType type) { return PlayerData::GetResources()->GetResource(type); }
    bool IsHome()
    {
        return PlayUntil([] { return IsAtHome() && !ServerTransactionController::Instance()->IsBusy(true); }, 10);
    }
    bool TakeDailyReward()
    {
        if (IsAtHome() && !Press("DailyReward")) return false;
        return Hammer("DailyRewardScreen/Collect") && Press("DailyRewardScreen/Back") && IsHome();
    }
    std::map<std::string, int> m_requests;
};

}

TEST(Shop, IsLeftAfterACardWasRead)
{
    PlayedGame game({}, engine::ePicture::None);
    ASSERT_TRUE(game.PlayUntil(&GameRun::IsAtHome)) << game.Where();
    for (const char* button : {"Buttons/Shop", "Bar/Keys", "ResourceCardScreen/Close", "ShopLayer/Back"})
        ASSERT_TRUE(game.Press(button)) << button << ": " << game.Where();
    EXPECT_TRUE(game.WaitFor("HomeScreen", 5)) << game.Where();
}

TEST(Shop, TellsWhatAnOfferHolds)
{
    KeptPlayer kept;
    Advance(kept);
    Customer player(kept.m_folder);
    ASSERT_TRUE(player.Settle() && player.TakeDailyReward()) << player.Where();
    for (const char* button : {"Buttons/Shop", "Tabs/Offers", "Offers/0", "Things/1"})
        ASSERT_TRUE(player.Press(button)) << button << ": " << player.Where();
    ASSERT_TRUE(player.WaitFor("ResourceCardScreen", 5)) << player.Where();
    ASSERT_TRUE(player.Press("ResourceCardScreen/Close")) << player.Where();
    EXPECT_TRUE(player.WaitFor("OfferScreen", 5)) << player.Where();
}

// Whoever can't wait presses three times, and gets and pays everything once.
TEST(Shop, GivesAndSellsForAWeek)
{
    const KeptPlayer kept;
    Advance(kept, true);
    Customer game(kept.m_folder);
    ASSERT_TRUE(game.WaitFor("DailyRewardScreen")) << game.Where();
    using enum eResourceType;
    for (int day = 0; day < 7; ++day) {
        SCOPED_TRACE(day);
        ASSERT_TRUE(game.TakeDailyReward()) << game.Where();
        int reward = 0;
        double next = 0;
        PlayerData::GetOffers()->GetDailyRewardData(reward, next);
        EXPECT_EQ(reward, day + 1);

        const int before = Customer::Owned(gems);
        const bool isVip = PlayerData::GetSubscriptions()->HasActiveSub("vip");
        ASSERT_TRUE(game.Hammer(isVip ? "VipDrop" : "Drop")) << game.Where();
        if (isVip) ASSERT_TRUE(game.Press("Collect")) << game.Where();
        if (day == 0) ASSERT_TRUE(game.Press("Collect") && game.Press("Vip/Back")) << game.Where() << ": VIP is suggested once";
        ASSERT_TRUE(game.IsHome()) << game.Where();
        EXPECT_EQ(Customer::Owned(gems), before + (isVip ? 30 : 15));

        if (day == 0) {
            const int cashBefore = Customer::Owned(cash), plasters = Customer::Owned(b1_1);
            ASSERT_TRUE(game.Press("Market")) << game.Where();
            game.Press("Tabs/Standard", 1); // there is only one coat but at weekends
            ASSERT_TRUE(game.Press("Tonight/Pockets/1/Press") && game.Hammer("Question/Buy")) << game.Where();
            EXPECT_EQ(Customer::Owned(cash), cashBefore - 500);
            EXPECT_EQ(Customer::Owned(b1_1), plasters + 3);
            ASSERT_TRUE(game.Press("Question/Back") && game.Press("BlackMarketScreen/Bar/Back") && game.IsHome()) << game.Where();
            ASSERT_TRUE(game.Hammer("EnemyChest/Press") && game.Press("CampaignRewardsScreen/Collect") && game.IsHome()) << game.Where();
        }
        if (day == 0) {
            ASSERT_TRUE(game.Press("More") && game.Press("Achievements") && game.Hammer("Daily/Tasks/Content/Rows/0/Collect"))
                << game.Where();
            ASSERT_TRUE(game.Press("AchievementsScreen/Back") && game.IsHome()) << game.Where();
        }
        if (day == 3) { // on Saturday an event has come to the market
            ASSERT_TRUE(game.Press("Market") && game.Press("Event/Open/Pockets/1/Press") && game.Hammer("Question/Buy")) << game.Where();
            ASSERT_TRUE(game.Press("Question/Back") && game.Press("BlackMarketScreen/Bar/Back") && game.IsHome()) << game.Where();
        }
        if (day == 1) {
            ASSERT_TRUE(game.Press("Shop") && game.Hammer("ForGems/Buy")) << game.Where();
            EXPECT_EQ(Customer::Owned(keys), 29);
            ASSERT_TRUE(game.Press("Tabs/Offers") && game.Press("Offers/0") && game.WaitFor("OfferScreen")) << game.Where();
            game.Play(1);
            ASSERT_TRUE(game.Hammer("OfferScreen/Buy")) << game.Where();
            EXPECT_EQ(Customer::Owned(keys), 27);
            ASSERT_TRUE(game.Press("Vip/More") && game.Hammer("Join")) << game.Where();
            EXPECT_EQ(Customer::Owned(keys), 17);
            ASSERT_TRUE(game.Press("ShopScreen/Bar/Back") && game.IsHome()) << game.Where();
        }
        EXPECT_EQ(WhereTheyDiffer(), "");
        game.Rest(DAY + 60);
        GameManager::Instance()->SimulateUnpause();
        ASSERT_TRUE(game.IsHome()) << game.Where();
    }
    ASSERT_TRUE(game.Press("Market") && game.WaitFor("BlackMarketScreen")) << game.Where();
    game.Rest(DAY);
    game.Play(60); // a new coat, and no other
    const std::pair<const char*, int> requests[] = {
        {"collectDailyReward", 7}, {"collectDailyDrop", 2},   {"collectSubscription", 5}, {"buyProduct", 3},  {"collectChest", 1},
        {"updateChest", 1},        {"buyBlackMarketItem", 2}, {"refreshBlackMarket", 1},  {"collectTask", 3}, {"refreshDailyTasks", 9}};
    for (const auto& [name, count] : requests) EXPECT_EQ(game.m_requests[name], count) << name;
    EXPECT_EQ(game.Errors(), 0);
}

// A refused gift stays where it is. When the answer to it is lost, the game asks again, or starts over: it is there once.
struct Gift {
    const char *m_name, *m_request;
    std::vector<const char*> m_way; // of buttons, from the home screen
    eResourceType m_resource;
    int m_change;
};
static void PrintTo(const Gift& gift, std::ostream* out) { *out << gift.m_name; }

class GiftMishap : public testing::TestWithParam<Gift> {};

TEST_P(GiftMishap, CreditsItOnce)
{
    const auto& [name, request, way, resource, change] = GetParam();
    const KeptPlayer kept;
    Advance(kept);
    Customer game(kept.m_folder);
    const auto goHome = [&game = game] {
        const auto screens = [] { return ZT::FEScreenManager::Instance(); };
        return game.Settle() && (!screens()->IsAtScreen("DailyRewardScreen") || game.Press("DailyRewardScreen/Back")) && game.IsHome();
    };
    ASSERT_TRUE(goHome()) << game.Where();
    const int before = Customer::Owned(resource);
    for (const auto& [mishap, times, changed] : {std::tuple(eMishap::IsRefused, 1, 0), {eMishap::AnswerIsLost, 2, change}}) {
        SCOPED_TRACE(int(mishap));
        std::atomic<int> left = times;
        game.StopServer();
        game.StartServer([&, mishap](std::string_view path) {
            return path == std::string("/api/") + request && left > 0 && left-- ? mishap : eMishap::None;
        });
        for (size_t i = 0; i + 1 < way.size(); ++i) ASSERT_TRUE(game.Press(way[i])) << way[i] << ": " << game.Where();
        ASSERT_TRUE(game.Hammer(way.back())) << game.Where();
        ASSERT_TRUE(game.PlayUntil([&] { return !left; }, 10)) << "nobody asked for it";
        ASSERT_TRUE(goHome()) << game.Where();
        EXPECT_EQ(Customer::Owned(resource), before + changed);
        EXPECT_EQ(WhereTheyDiffer(), "");
        game.StopServer();
        game.StartServer();
    }
    EXPECT_EQ(game.Errors(), 0);
}

INSTANTIATE_TEST_SUITE_P(
    Shop, GiftMishap,
    testing::Values(Gift{"Drop", "collectDailyDrop", {"Drop"}, eResourceType::gems, 15},
                    Gift{"Day", "collectDailyReward", {"DailyReward", "DailyRewardScreen/Collect"}, eResourceType::cash, 500},
                    Gift{"Goal", "collectAchievement", {"Goal", "Goals/Low/Button/Collect"}, eResourceType::gems, 15},
                    Gift{"Mail", "updateMail", {"More", "Inbox", "List/0", "Message/Claim"}, eResourceType::gems, 10},
                    Gift{"Pack", "buyProduct", {"Shop", "ForGems/Buy"}, eResourceType::gems, 80},
                    Gift{"Pocket", "buyBlackMarketItem", {"Market", "Tonight/Pockets/1/Press", "Question/Buy"}, eResourceType::cash, -500}),
    [](const auto& info) { return info.param.m_name; });

TEST(Shop, ShowsAChestThatWasOpenedWhenTheGameDied)
{
    const KeptPlayer kept;
    Advance(kept);
    {
        Customer game(kept.m_folder);
        ASSERT_TRUE(game.Press("DailyRewardScreen/Back") && game.IsHome()) << game.Where();
        std::atomic<bool> isOpened = false;
        game.StopServer();
        game.StartServer([&](std::string_view path) {
            isOpened = isOpened || path == "/api/collectChest";
            return isOpened ? eMishap::AnswerIsLost : eMishap::None;
        });
        ASSERT_TRUE(game.Press("EnemyChest/Press") && game.PlayUntil([&] { return isOpened.load(); }, 10)) << game.Where();
        game.StopServer();
    }
    Customer game(kept.m_folder);
    ASSERT_TRUE(game.Press("CampaignRewardsScreen/Collect")) << game.Where();
    ASSERT_TRUE(game.Press("DailyRewardScreen/Back") && game.IsHome()) << game.Where();
    EXPECT_EQ(WhereTheyDiffer(), "");
    EXPECT_EQ(game.Errors(), 0);
}

TEST(Shop, TakesNothingForWhatItRefuses)
{
    Customer game({});
    ASSERT_TRUE(game.IsHome()) << game.Where();
    const int before = Customer::Owned(eResourceType::gems);
    PlayerData::GetResources()->_SetResource(eResourceType::keys, 5000); // the server knows better
    ASSERT_TRUE(game.Press("Shop") && game.Hammer("ForGems/Buy")) << game.Where();
    game.Play(1);
    ASSERT_TRUE(game.PlayUntil(&GameRun::IsAtHome)) << game.Where();
    EXPECT_EQ(Customer::Owned(eResourceType::gems), before);
    EXPECT_EQ(WhereTheyDiffer(), "");
    ASSERT_TRUE(game.Press("Shop") && game.Press("ShopScreen/Bar/Back")) << game.Where();
}

TEST(Shop, HasOnePackChosen)
{
    Customer game({});
    ASSERT_TRUE(game.IsHome() && game.Press("Shop")) << game.Where();
    for (const int pack : {1, 2, 2, 0}) {
        ASSERT_TRUE(game.Press("ForGems/Packs/" + std::to_string(pack))) << game.Where();
        game.Play(0.3);
        const auto packs = game.GetWorld().FindObject("ForGems/Packs")->GetAllBelow<engine::Toggle>();
        for (int i = 0; i < int(packs.size()); ++i) EXPECT_EQ(packs[i]->IsOn(), i == pack) << i << " after " << pack;
    }
    PlayerData::GetResources()->_SetResource(eResourceType::keys, 0);
    ASSERT_TRUE(game.Press("ForGems/Buy")) << game.Where();
    const auto notice = game.GetWorld().FindObject("Notice");
    ASSERT_TRUE(notice);
    EXPECT_TRUE(notice->GetBelow<engine::Label>()->Text().starts_with("Lane keys missing: 1."))
        << notice->GetBelow<engine::Label>()->Text();
}

TEST(Shop, OpensOverWhatIsTooDear)
{
    Customer game({});
    ASSERT_TRUE(game.IsHome()) << game.Where();
    ResourceCollection cost;
    cost.SetResource(eResourceType::cash, 900'000);
    CannotAffordDialog::Instance()->Init(cost, {}, false);
    ZT::FEFlowController::Instance()->SendFlowEvent("ON_CANNOT_AFFORD", "overlay");
    ASSERT_TRUE(game.Press("CannotAffordDialog/Yes") && game.Press("ConfirmationScreen/Yes")) << game.Where();
    ASSERT_TRUE(game.WaitFor("ShopScreen") && game.Press("ShopScreen/Bar/Back")) << game.Where();
    ASSERT_TRUE(game.Press("CannotAffordDialog/No") && game.IsHome()) << game.Where();
}
