// The clans' screens, as the server's news make them: who may do what, and what happens when the clan is gone meanwhile.
#include "engine/core/Json.h"
#include "engine/ui/widgets/Notice.h"
#include "Home.h"
#include "player/clan/PlayerClanData.h"
#include "player/Mailbox.h"
#include "player/versus/PlayerRaidData.h"
#include "screens/clan/home/ClanHomeScreen.h"
#include "screens/clan/home/ClanViewScreen.h"
#include "server/buckets/ServerDataBucketController.h"
#include "server/socket/ClientSocketController.h"
#include <gtest/gtest.h>

using engine::Value;

class ClanScreens : public testing::Test {
protected:
    ClanScreens()
    {
        m_game.m_world.Create("Buckets").Add<ServerDataBucketController>();
        m_game.Step(2);
        ServerTransactionController::SetLogMethod([this](std::string_view label, std::string_view name) {
            if (label.ends_with("SendTransaction")) m_sent += std::string(name) + " ";
        });
    }
    // Nobody is logged in, so that the player's id is -1.
    void TellOfClan(int id, int members, const char* criteria = "E", int ownRole = 0)
    {
        const Value list = Value::NewList({Value::NewObject({{"player_id", 1}, {"n", "Ann"}, {"role", 3}, {"t", 900}})});
        for (int i = 1; i < members; ++i) list.Add(Value::NewObject({{"player_id", id * 100 + i}, {"n", "Bo"}, {"t", i}}));
        m_game.Push("setClanData", engine::WriteJson(Value::NewObject({{"clan_id", id},
                                                                       {"name", "The Kerbs"},
                                                                       {"join_criteria", criteria},
                                                                       {"req_trophies", 400},
                                                                       {"titan_difficulty", 2.7},
                                                                       {"members", list}})));
        m_ownRole = ownRole;
    }
    void Join(int id) { m_game.Push("setClanMemberData", fmt::format(R"({{"clan_id":{},"player_id":-1,"role":{}}})", id, m_ownRole)); }
    void Send(const char* event, int frames = 20)
    {
        ZT::FEFlowController::Instance()->SendFlowEvent(event);
        m_game.Step(frames);
    }
    std::string Sent() { return std::exchange(m_sent, ""); }

    Home m_game;
    std::string m_sent;
    int m_ownRole = 0;
};

TEST_F(ClanScreens, WhoHasAClanGoesHomeToIt)
{
    Send("ON_ENTER_CLAN");
    EXPECT_TRUE(m_game.IsAt("FindCreateClanScreen"));
    EXPECT_EQ(Sent(), "getRecruitingClans ");
    m_game.Step(100);
    EXPECT_EQ(Sent(), "") << "it asks once";
    TellOfClan(4, 12, "A", 2);
    Join(4);
    Send("ON_ENTER_CLAN");
    ASSERT_TRUE(m_game.IsAt("ClanHomeScreen"));
    const ZT::Variables& shown = m_game.Shown("ClanHomeScreen");
    EXPECT_EQ(shown.GetString("type"), "TEXT_ClanJoin_InviteOnly");
    EXPECT_EQ(shown.GetInt("titan_difficulty"), 2);
    EXPECT_EQ(shown.GetInt("num_members"), 13);
    EXPECT_TRUE(shown.GetBool("is_leader"));
    ClanHomeScreen::Instance()->SetTab("Cellar");
    EXPECT_NE(shown.GetString("tab"), "Cellar") << "nobody is behind it";

    m_game.Push("setClanMemberData", R"({"clan_id":-1,"player_id":-1})");
    m_game.Step();
    EXPECT_TRUE(m_game.IsAt("HomeScreen")) << "thrown out";
}

TEST_F(ClanScreens, WhoKnocksIsLedInWhenTheDoorOpens)
{
    m_game.m_world.Create("Socket").Add<ClientSocketController>();
    TellOfClan(4, 12, "I");
    Send("ON_ENTER_CLAN");
    ClanViewScreen::OpenOn("overlay", 4, "The Kerbs", 1);
    m_game.Step(20);
    Sent();
    ClanViewScreen::Instance()->OnSendJoinRequest();
    m_game.Step();
    EXPECT_EQ(Sent(), "requestClanInvite findSocketServerLogic ") << "the answer has a way to come";
    EXPECT_TRUE(m_game.IsAt("ClanViewScreen"));
    Join(4);
    EXPECT_FALSE(engine::Notice::IsShown());
    m_game.Step(20);
    EXPECT_TRUE(m_game.IsAt("ClanHomeScreen"));
    EXPECT_TRUE(engine::Notice::IsShown());
}

TEST_F(ClanScreens, AClanIsJoinedOnlyWhenItTakesThePlayer)
{
    const struct {
        const char* criteria;
        const char* state;
    } doors[] = {{"E", "CanJoin"}, {"I", "CanRequestJoin"}, {"A", "CanRequestJoin"}, {"", "CanRequestJoin"}};
    const ZT::Variables& shown = m_game.Shown("ClanViewScreen");
    int clan = 20;
    for (const auto& [criteria, state] : doors) {
        TellOfClan(++clan, 3, criteria);
        ClanViewScreen::Instance()->Init(clan, "The Kerbs", 1);
        EXPECT_EQ(shown.GetString("join_state"), state) << criteria;
        EXPECT_EQ(shown.GetString("state"), "READY");
    }
    EXPECT_EQ(Sent(), "") << "all of it is known";
    ClanViewScreen::Instance()->OnSendJoinRequest();
    EXPECT_EQ(Sent(), "requestClanInvite ");
    ClanViewScreen::Instance()->Init(clan, "The Kerbs", 1);
    EXPECT_EQ(shown.GetString("join_state"), "RequestSent");

    ClanViewScreen::Instance()->Init(99, "Unknown", 1);
    EXPECT_EQ(Sent(), "getClanData ");
    m_game.Push("setPlayerRaidData", R"({"score":9000})");
    ClanViewScreen::Instance()->OnJoinClan();
    EXPECT_EQ(Sent(), "") << "what it asks for isn't known yet";
    ClanViewScreen::Instance()->Init(21, "The Kerbs", 1);
    m_game.Push("setPlayerRaidData", R"({"score":399})");
    ClanViewScreen::Instance()->OnJoinClan();
    m_game.Step();
    EXPECT_TRUE(m_game.IsAt("ConfirmationDialog"));
    EXPECT_EQ(Sent(), "");
    EXPECT_NE(m_game.Shown("ConfirmationDialog").GetString("message").find("399"), std::string::npos);
    ClanViewScreen::Instance()->OnShowRequestDialog();
    EXPECT_FALSE(shown.GetBool("show_request_dialog")) << "nor does he knock for nothing";
    m_game.Push("setPlayerRaidData", R"({"score":400})");
    ClanViewScreen::Instance()->OnShowRequestDialog();
    EXPECT_TRUE(shown.GetBool("show_request_dialog"));
    ClanViewScreen::Instance()->OnJoinClan();
    EXPECT_EQ(Sent(), "joinClan ");
}

TEST_F(ClanScreens, TheLeagueTellsWhenItsSeasonIsOver)
{
    TellOfClan(4, 2);
    Join(4);
    ClanHomeScreen::Instance()->OnAlliancesTab();
    Send("ON_ENTER_CLAN");
    const ZT::Variables& league = *m_game.Find("ClanHomeLayer", "League/League").Get<ZT::Variables>();
    EXPECT_TRUE(league.GetBool("busy"));
    EXPECT_NE(Sent().find("getClanLeagueData "), std::string::npos);
    const double now = ServerTime::GetCurrentTimeInSeconds();
    m_game.Push("setClanLeagueData",
                fmt::format(R"({{"finish_time":{},"position":3,"clans":[{{"clan_id":4}},{{"clan_id":5}}]}})", now + 60));
    EXPECT_FALSE(league.GetBool("busy"));
    EXPECT_EQ(league.GetString("state"), "ACTIVE");
    EXPECT_TRUE(league.GetVariable("clans")[size_t(0)]["is_player"].ToBool());
    m_game.Wait(60.5);
    EXPECT_EQ(league.GetString("state"), "ACTIVE") << "a second later";
    m_game.Wait(2);
    m_game.Step(2);
    EXPECT_EQ(league.GetString("state"), "PROCESSING");
    m_game.Push("setClanLeagueData", R"({"finish_time":-1})");
    EXPECT_EQ(league.GetString("state"), "PROCESSING");
}

TEST_F(ClanScreens, ARecommendedClanIsOfferedOnceInFourHours)
{
    const auto offer = [this] {
        m_game.Push("setRecommendedClan", R"({"clan_id":4,"name":"The Kerbs","titan":2})");
        ZT::FEFlowController::Instance()->SetState("News");
        m_game.Step();
        const bool isOffered = m_game.IsAt("ClanUpsellDialog");
        Send("ON_BACK");
        return isOffered;
    };
    EXPECT_TRUE(offer());
    EXPECT_TRUE(PlayerData::GetClanData()->RecommendedClan.IsNull());
    EXPECT_FALSE(offer());
    m_game.Wait(4 * 3600);
    EXPECT_TRUE(offer());
    EXPECT_EQ(ZT::PerPlayerPrefs::GetInt("clan_upsell_counter"), 2);
}

TEST_F(ClanScreens, TheSeasonsPrizeReachesWhoHasLeft)
{
    m_game.Push("SetMail", fmt::format(R"({{"mail":[{{"tag":"season","locations":["clan_season"],"ts":5,"expire":{},
        "_screen":"ClanSeasonRewardScreen","name":"The Kerbs","symbol":7,"position":2,"rewards":{{"gems":30}}}}]}})",
                                       Player::START + 1e6));
    Send("ON_ENTER_CLAN", 60);
    ASSERT_TRUE(m_game.IsAt("ClanSeasonRewardScreen"));
    EXPECT_EQ(m_game.Shown("ClanSeasonRewardScreen").GetString("name"), "The Kerbs");
    m_game.Press("ClanSeasonRewardLayer", "Low/Collect");
    m_game.Step(60);
    EXPECT_TRUE(PlayerData::GetMailbox()->GetMail("clan_season", false).empty());
    EXPECT_TRUE(m_game.IsAt("FindCreateClanScreen"));
}
