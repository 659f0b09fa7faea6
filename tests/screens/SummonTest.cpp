// The screens on which new heroes are summoned.
#include "GameScreens.h"
#include "player/PlayerResources.h"
#include "screens/crew/summons/HeroCarousel.h"
#include "screens/crew/summons/SummonRevealScreen.h"
#include "screens/crew/summons/SummonScreen.h"
#include <fmt/ranges.h>
#include <gtest/gtest.h>

using engine::Value, ZT::FEFlowController;

namespace {

struct Summons : GameScreens {
    explicit Summons(const engine::WorldOptions& options = {}) : GameScreens(options)
    {
        Push("setPlayerLevel", R"({"level":3})");
        FEFlowController::Instance()->SetState("Summons");
        Step();
    }
    void Own(eResourceType type, int amount) { PlayerData::GetResources()->_SetResource(type, amount); }
    void SpendFreeCall()
    {
        Push("updatePlayerResources", fmt::format(R"({{"daily_summon":{},"update":true}})", ServerTime::GetCurrentTimeInSeconds()));
    }
    void Open(const std::string& id)
    {
        SummonScreen::Instance()->Init(id, "TITLE", "", nullptr);
        FEFlowController::Instance()->SendFlowEvent("ON_SUMMON");
        Step();
    }
    std::string Text(const char* variable) { return Shown("SummonScreen").GetString(variable); }
};

}

TEST(Summons, TellHowLikelyWhoIs)
{
    Summons game;
    const auto odds = [](const char* id) { return SummonScreen::GetOddsString(*SummonParams::Instance()->GetSummonDef(id)); };
    EXPECT_EQ(odds("summon_epic_car"), "<color=#ffffff>Rare</color> car: 78.0%\n<color=#ffff99>Epic</color> car: 19.0%\n"
                                       "<color=#ffccff>Legendary</color> car: 3.0%");
    const std::string daily = odds("summon_daily");
    EXPECT_TRUE(daily.starts_with("<color=#cccccc>Common</color> hero: 40.0%\n")) << daily;
    EXPECT_NE(daily.find("hero: 3.0%\n\n<color=#cceeff>Uncommon</color> trainer: 9.0%"), std::string::npos) << daily;
    // 700 of 1000, of which 3 in 10 are featured
    EXPECT_TRUE(odds("summon_nightride")
                    .starts_with("<color=#ffffff>Rare</color> hero: 49.0%*\n*Not featured tonight\n\n"
                                 "<color=#ffffff>Rare</color> featured hero: 21.0%\n"));
}

TEST(Summons, ArePaidWithWhatIsThere)
{
    const struct {
        const char* id;
        bool isFree;
        int tokens, gems;
        const char *cost, *description, *next; // where the large button leads
    } cases[] = {
        {"summon_daily", true, 2, 500, "FREE_DAILY", "1 x Free", "SummonRevealScreen"},
        {"summon_daily", false, 3, 500, "ALT_COST", "x 3", "SummonRevealScreen"},
        {"summon_daily", false, 0, 500, "PAID", "", "EpicSummonUpsellScreen"},
        {"summon_daily", false, 0, 10, "PAID", "", "ConfirmationDialog"},
        {"summon_daily", false, 0, 100, "PAID", "", "ConfirmationDialog"}, // who can't pay the golden one is asked too
        {"summon_epic_hero", true, 0, 500, "PAID", "", "SummonRevealScreen"},
        {"summon_epic_hero", true, 0, 10, "PAID", "", "ConfirmationDialog"},
    };
    for (const auto& one : cases) {
        Summons game;
        game.Own(eResourceType::summon_tokens, one.tokens);
        game.Own(eResourceType::gems, one.gems);
        if (!one.isFree) game.SpendFreeCall();
        game.Open(one.id);
        EXPECT_EQ(game.Text("cost_type"), one.cost) << one.id;
        if (*one.description) EXPECT_EQ(game.Text("free_description"), one.description);
        if (one.cost == std::string_view("PAID")) {
            SummonScreen::Instance()->OnTransitionInFinished();
            SummonScreen::Instance()->OnBuyOne();
            game.Step(4);
            EXPECT_TRUE(game.IsAt("SummonScreen")) << "whoever greeted somebody with two presses pays nothing";
            game.Step();
        }
        SummonScreen::Instance()->OnBuyOne();
        game.Step();
        EXPECT_TRUE(game.IsAt(one.next)) << one.id << " with " << one.gems << " gems and " << one.tokens << " tokens";
    }
}

TEST(Summons, AreFreeAgainWhileTheScreenShows)
{
    Summons game;
    game.SpendFreeCall();
    game.Own(eResourceType::gems, 10);
    game.Open("summon_daily");
    EXPECT_EQ(game.Text("cost_type"), "PAID");
    EXPECT_FALSE(game.Shown("SummonScreen").GetBool("can_afford_one"));
    game.Own(eResourceType::gems, 500);
    game.Step();
    EXPECT_TRUE(game.Shown("SummonScreen").GetBool("can_afford_one")) << "bought in the meantime";
    for (const int tokens : {0, 1}) {
        game.SpendFreeCall();
        game.Own(eResourceType::summon_tokens, tokens);
        EXPECT_EQ(game.Text("cost_type"), tokens ? "ALT_COST" : "PAID");
        float wait = 0;
        PlayerData::GetResources()->GetFuel(PlayerResources::eFuelType::daily_summon, wait);
        game.Wait(double(wait) + 2);
        EXPECT_EQ(game.Text("cost_type"), "FREE_DAILY") << tokens;
    }
}

TEST(Summons, OfAnEventEndWithIt)
{
    Summons game;
    const auto list = [&] { return game.Find("SummonSelectLayer", "List/Content").Child(0).Get<ZT::Variables>(); };
    EXPECT_EQ(list()->GetString("id"), "summon_elemental");
    game.Push("setSummonEvent",
              fmt::format(R"({{"def_id":"night_ride","start_ts":{},"finish_ts":{}}})", Player::START - 60, Player::START + 3600));
    const ZT::Variables& button = *game.m_world.Instantiate("Frontend/Summons/EventButton").Get<ZT::Variables>();
    EXPECT_TRUE(button.GetBool("is_active"));
    FEFlowController::Instance()->SetState("Idle");
    FEFlowController::Instance()->SetState("Select");
    FEFlowController::Instance()->SendFlowEvent("ON_BACK");
    game.Step();
    FEFlowController::Instance()->SetState("Summons");
    game.Step();
    EXPECT_EQ(list()->GetString("id"), "summon_nightride");
    EXPECT_EQ(list()->GetString("special_summon_type"), "summon_nightride");
    EXPECT_EQ(game.Shown("SummonSelectScreen").GetString("header_state"), "event");
    game.Wait(3601);
    game.Press("SummonSelectLayer", "List/Content/0");
    game.Step();
    EXPECT_FALSE(button.GetBool("is_active"));
    EXPECT_EQ(game.Shown("ConfirmationDialog").GetString("title"), "TEXT_SummonExpired");
    EXPECT_TRUE(game.IsAt("ConfirmationDialog"));
}

TEST(Summons, ShowTheHeroOfTheMonthLast)
{
    Summons game;
    game.Own(eResourceType::gems, 5000);
    game.Open("summon_epic_hero");
    const auto logic = std::make_shared<SummonHeroLogic>("summon_epic_hero", 10, SummonHeroLogic::eCostType::PAID, "");
    SummonRevealScreen::Instance()->SetLogic(logic);
    FEFlowController::Instance()->SendFlowEvent("ON_SUMMON_REVEAL");
    game.Step(60);
    ZT::Variables& shown = game.Shown("SummonRevealScreen");
    EXPECT_EQ(shown.GetString("moment"), "CALL") << "until the server answers";
    logic->Respond(
        R"({"new_heroes":{"1":{"d":"vesper","draw_type":"hotm"},"2":{"d":"moss"},"3":{"d":"reef","draw_type":"hotm"},"4":{"d":"nan"}},
                       "new_cars":{"5":{"d":"pomelozest"}}})");
    std::vector<std::string> seen;
    for (int i = 0; i < 2000 && shown.GetString("moment") != "ALL"; ++i) {
        game.Step(1);
        const std::string id = shown.GetString("moment") + " " + shown.GetString("id");
        if (id.starts_with("M") && (seen.empty() || seen.back() != id)) seen.push_back(id);
    }
    EXPECT_EQ(fmt::format("{}", fmt::join(seen, ", ")), "MEET moss, MEET nan, MEET pomelozest, MONTH reef, MEET reef, MEET vesper");
    EXPECT_EQ(shown.GetInt("num_heroes"), 5);

    int claims = 0;
    SummonRevealScreen::Instance()->OverrideExitAction([&] { ++claims; });
    game.Press("SummonRevealLayer", "Buttons/Thanks/Claim");
    EXPECT_EQ(claims, 1);
    game.Press("SummonRevealLayer", "Buttons/Thanks/Claim");
    game.Step();
    EXPECT_EQ(claims, 1);
    EXPECT_TRUE(game.IsAt("SummonScreen"));
    EXPECT_EQ(game.m_world.Errors(), 0);
}

TEST(Summons, TurnTheCarousel)
{
    Summons game;
    game.Open("summon_epic_car");
    const auto name = [&] { return game.Find("SummonLayer", "Facts/Who").Get<ZT::Variables>()->GetString("name"); };
    const std::string first = name();
    const auto place = engine::Pointer::PlaceOf(game.Find("SummonLayer", "Free/Carousel"));
    engine::Pointer().Drag(place, {place.x - 150, place.y});
    game.Step(60);
    EXPECT_NE(name(), first);
    engine::Pointer().Drag(place, {place.x + 150, place.y});
    game.Step(60);
    EXPECT_EQ(name(), first);
    game.Step(150);
    const std::string next = name();
    EXPECT_NE(next, first) << "by itself";

    SummonScreen::Instance()->ShowHeroInfo();
    game.Step(300);
    EXPECT_EQ(name(), next) << "while its card is open it waits";
    EXPECT_TRUE(game.IsAt("HeroCardScreen"));
}
