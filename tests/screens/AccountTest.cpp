#include "../server/Shown.h"
#include "foundation/storage/PerPlayerPrefs.h"
#include "foundation/text/TimeString.h"
#include "gamedata/settings/ClientTweakParams.h"
#include "GameScreens.h"
#include "player/versus/WarData.h"
#include "requests/AccountRequests.h"
#include "requests/chat/ChatController.h"
#include "screens/account/GamerCard.h"
#include "screens/account/PlayerReportScreen.h"
#include "screens/account/RateThisGameManager.h"
#include "server/buckets/ServerDataBucketController.h"
#include <gtest/gtest.h>

using engine::Value, ZT::FEFlowController;

TEST(GamerCard, TellsWhoSomebodyIs)
{
    GameScreens game;
    game.m_world.Create("Buckets").Add<ServerDataBucketController>();
    game.Step(2);
    const auto seen = [&](double ago) {
        game.Push("setDataBucket",
                  fmt::format(R"({{"id":"profile_info.7","tout":-1,"data":{{"clan_id":3,"clan_role":2,"heroes_killed":12,"last_active":{},
                                  "team":[{{"d":"mae"}},{{"d":"pepper"}}],"cars":[{{}}]}}}})",
                              ServerTime::GetCurrentTimeInSeconds() - ago));
        GamerCard::Instance()->Init(7, "Turbo Gran", -10, 30);
        return game.Shown("GamerCard").GetString("last_active");
    };
    EXPECT_EQ(seen(59), "now");
    EXPECT_EQ(seen(90), ZT::TimeString::FormatSecondsAsTime(120));
    const ZT::Variables& shown = game.Shown("GamerCard");
    EXPECT_EQ(shown.GetString("state"), "READY");
    EXPECT_EQ(shown.GetString("clan_role"), "TEXT_ClanRole_LEADER");
    EXPECT_FALSE(shown.GetBool("clan_can_kick")) << "it is another clan";
    EXPECT_GT(shown.GetInt("team_power"), 0);
    EXPECT_EQ(shown.GetString("heroes_killed"), "12");

    GamerCard::Instance()->Init(8, "Nobody yet", -1, 0);
    EXPECT_EQ(shown.GetString("state"), "BUSY");
    EXPECT_EQ(shown.GetString("heroes_killed"), "-") << "nothing is left of the one before";
    const auto bot = std::make_shared<WarData::WarPlayer>();
    bot->m_team.push_back(std::make_shared<WarData::WarTeamHero>());
    bot->m_team[0]->m_points = 30, bot->m_team[0]->m_maxPoints = 41;
    GamerCard::Instance()->Init(bot);
    EXPECT_EQ(shown.GetString("state"), "READY") << "no server knows it";
    EXPECT_EQ(std::pair(shown.GetInt("available_points"), shown.GetInt("available_points_for_win")), std::pair(10, 20));
}

TEST(PlayerReport, SendsTheLinesThatLedToIt)
{
    GameScreens game;
    game.m_world.Create("Chat").Add<ChatController>();
    ChatRoom room("clan:7");
    for (int i = 0; i < 25; ++i) {
        const auto line = std::make_shared<ChatRoom::Message>();
        line->m_type = i == 14 ? "leader" : "msg";
        line->m_playerId = 7 + i % 2;
        line->m_ts = int(Player::START) - 30 * (24 - i);
        line->Data = Value::NewObject({{"id", i}, {"room_id", room.Id}, {"message", Value::NewList({"BUY", "MY TYRES"})}});
        room.AddMessage(line);
    }
    const Value body = Shown<ReportPlayerLogic>(*room.GetMessages()[20], "spam").Body();
    EXPECT_EQ(body["message_id"].ToText(), "20");
    ASSERT_EQ(body["messages"].Size(), 10u);
    EXPECT_EQ(body["messages"][0]["mid"].ToText(), "10") << "without the notice";
    EXPECT_EQ(body["messages"][9]["msg"].ToText(), "BUY\nMY TYRES");

    // Another line of the same player is chosen.
    FEFlowController::Instance()->SetState("Chat");
    game.Step(20);
    PlayerReportScreen::InitScreen(room.GetMessages()[20]);
    FEFlowController::Instance()->SendFlowEvent("ON_REPORT");
    game.Step(20);
    const auto violation = [&] { return game.Shown("PlayerReportScreen").GetString("violation_type"); };
    for (const auto& [choice, type] : {std::pair("Spam", "spam"), std::pair("Serious", "serious"), std::pair("Serious", "none")}) {
        game.Press("PlayerReportLayer", fmt::format("Report/Choices/{}", choice).c_str());
        EXPECT_EQ(violation(), type);
    }
    game.Press("PlayerReportLayer", "Report/Choose");
    game.Step(20);
    ASSERT_TRUE(game.IsAt("ChooseMessageScreen"));
    const auto age = [&](const char* layer, const char* path) {
        return game.Find(layer, path).Get<ZT::Variables>()->GetString("time_label");
    };
    const std::string first = age("ChooseMessageLayer", "Messages/List/Content/Rows/0");
    game.Press("ChooseMessageLayer", "Messages/List/Content/Rows/0");
    game.Press("ChooseMessageLayer", "Messages/OK");
    game.Step(20);
    EXPECT_EQ(age("PlayerReportLayer", "Report/Message"), first);
}

TEST(RateThisGame, AsksSeldomAndNotForEver)
{
    GameScreens game;
    ZT::PerPlayerPrefs::SetPlayerIdSource([] { return 7; });
    game.m_world.Create("Rating").Add<RateThisGameManager>();
    const auto ask = [](bool force = false) { return RateThisGameManager::Show(force); };
    game.Push("setPlayerLevel", R"({"level":2})");
    EXPECT_FALSE(ask(true)) << "it is switched off";
    ClientTweakParams::Instance()->m_enableRateGameAndroid = true;
    game.Push("setPlayerLevel", R"({"level":1})");
    EXPECT_FALSE(ask()) << "too early";
    game.Push("setPlayerLevel", R"({"level":2})");
    for (int skipped = 0; skipped < 3; ++skipped) {
        EXPECT_TRUE(ask()) << skipped;
        RateThisGameManager::RateGameConfirmation(false);
        game.Wait(86'000);
        EXPECT_FALSE(ask()) << "a day has to pass";
        game.Wait(600); // the time is kept to some minutes
    }
    EXPECT_FALSE(ask());
    EXPECT_TRUE(ask(true));
    EXPECT_EQ(ZT::PerPlayerPrefs::GetInt("rategame_skips"), 3);
}
