// What a clan's titan and flags show for the server's news, and what they let the player do.
#include "engine/ui/widgets/ScrollView.h"
#include "gamedata/clan/ClanBuffParams.h"
#include "gamedata/missions/MissionParams.h"
#include "gamedata/settings/GenericScreenData.h"
#include "Home.h"
#include "player/base/BaseData.h"
#include "player/clan/PlayerClanData.h"
#include "player/PlayerResources.h"
#include "screens/clan/buffs/ClanBuffItem.h"
#include "screens/clan/buffs/ClanBuffWidgets.h"
#include "screens/clan/home/ClanHomeScreen.h"
#include "screens/clan/titan/ClanHomeTitanPanel.h"
#include "ui/shared/ConfirmationDialog.h"
#include <gtest/gtest.h>

using engine::Value;

class TitanScreens : public testing::Test {
protected:
    static constexpr double START = Player::START;
    TitanScreens() // nobody is logged in, so that the player's id is -1
    {
        m_game.Push("setClanData", R"({"clan_id":4,"members":[{"player_id":1,"n":"Ann"},{"player_id":-1,"n":"Mila","join_ts":5}]})");
        m_game.Push("setClanMemberData", R"({"clan_id":4,"player_id":-1,"join_ts":5})");
        m_game.Push("setDataBucket", R"({"id":"clans.clan.data.4","tout":-1,"data":{}})");
        ClanHomeScreen::Instance()->OnTitanTab();
    }
    static std::string Enemies(int health) { return fmt::format(R"({{"enemies":[{{"health":{},"max_health":900}}]}})", health); }
    void Tell(const char* state, double finish, int itself, int guards, const std::string& more = "")
    {
        m_game.Push(
            "setTitanData",
            fmt::format(R"({{"state":"{}","mode":"KILL_ALL","titan_id":"towlord","finish_ts":{},"next_ts":{},"stages":[{},{},{}]{}}})",
                        state, finish, START + 9000, Enemies(itself), Enemies(guards), Enemies(0), more));
    }
    ClanHomeTitanPanel& Panel() { return *ClanHomeScreen::Instance()->GetBelow<ClanHomeTitanPanel>(true); }
    ZT::Variables& Shown() { return *Panel().Get<ZT::Variables>(); }
    void TellFlags(const char* category, double left, int level)
    {
        m_game.Push("updateClanBuff", fmt::format(R"({{"clan_id":4,"category":"{}","lock":{},"expire_ts":{},"level":{},"activate":7}})",
                                                  category, ++m_lock, ServerTime::GetCurrentTimeInSeconds() + left, level));
    }
    Home m_game;
    int m_lock = 0;
};

TEST_F(TitanScreens, TellHowItStands)
{
    const double now = ServerTime::GetCurrentTimeInSeconds();
    const struct {
        const char* pushed;
        double finish;
        int health;
        const char* shown;
        bool canFight;
    } cases[] = {{"ACTIVE", now + 600, 450, "Active", true},
                 {"ACTIVE", now - 1, 450, "Processing", false},
                 {"WAIT", now - 60, 450, "Escape", false},
                 {"WAIT", now - 60, 0, "Defeat", false},
                 {"NONE", 0, 0, "None", false}};
    for (const auto& [pushed, finish, health, shown, canFight] : cases) {
        Tell(pushed, finish, health, 0);
        Panel().UpdateTitanData();
        EXPECT_EQ(Shown().GetString("state"), shown);
        if (Shown().GetString("state") == "None") break;
        const Value stages = Shown().GetVariable("stages");
        ASSERT_EQ(stages.Size(), 3u);
        EXPECT_EQ(stages[size_t(0)]["can_fight"].ToBool(), canFight) << shown;
        EXPECT_EQ(stages[size_t(0)]["health_portion"], Value(float(health) / 900)) << shown;
        EXPECT_TRUE(stages[size_t(1)]["is_dead"].ToBool());
    }
    const auto errors = [&] { return m_game.m_world.GetLog().Count(engine::eLog::Error); };
    EXPECT_EQ(errors(), 0);
    m_game.Push("setTitanData", R"({"state":"ACTIVE","titan_id":"nobody"})");
    Panel().UpdateTitanData();
    Panel().UpdateTitanData();
    EXPECT_EQ(Shown().GetString("state"), "None");
    EXPECT_EQ(errors(), 1) << "it is told once";
}

TEST_F(TitanScreens, TellWhoHasHitIt)
{
    const double now = std::floor(ServerTime::GetCurrentTimeInSeconds());
    Tell("ACTIVE", now + 600, 450, 0,
         fmt::format(R"(,"history":[{{"pid":7,"d":30,"t":{}}},{{"pid":1,"d":20,"t":{}}}])", now - 61, now - 30));
    Panel().UpdateTitanData();
    const Value history = Shown().GetVariable("history");
    EXPECT_EQ(history[size_t(0)]["text"].ToText(), "just now: Ann attacked for 20 damage");
    EXPECT_NE(history[size_t(1)]["text"].ToText().find(": Ex-member attacked for 30 damage"), std::string::npos);
}

TEST_F(TitanScreens, WarnOfItsArmour)
{
    const auto isAsked = [&] {
        m_game.Step(10);
        return m_game.IsAt("ConfirmationScreen") || m_game.IsAt("ConfirmationDialog");
    };
    const auto place = [] { return ZT::FEFlowController::Instance()->GetCurrentStateName(); };
    ZT::FEFlowController::Instance()->SendFlowEvent("ON_ENTER_CLAN");
    m_game.Step(20);
    Tell("ACTIVE", ServerTime::GetCurrentTimeInSeconds() + 600, 450, 450);
    Panel().OnFightTitanClicked(2);
    ASSERT_TRUE(isAsked()) << "that gang is beaten";
    ConfirmationDialog::Instance()->OnYesClicked();
    EXPECT_FALSE(isAsked());
    Panel().OnFightTitanClicked(0);
    ASSERT_TRUE(isAsked());
    ConfirmationDialog::Instance()->OnNoClicked();
    m_game.Step(10);
    EXPECT_EQ(place(), "ClanHome");
    Panel().OnFightTitanClicked(0);
    ASSERT_TRUE(isAsked());
    ConfirmationDialog::Instance()->OnYesClicked();
    m_game.Step(10);
    EXPECT_EQ(place(), "TitanTeam");
}

TEST_F(TitanScreens, TheChestTellsWhoHasHelpedHowMuch)
{
    auto data = std::make_shared<ZT::GenericScreenData>();
    data->m_variables = Value::NewObject({{"titan_id", "towlord"}, {"health", 0}, {"max_health", 900}});
    const Value scores = Value::NewList();
    for (const auto& [id, tier] : {std::pair(1, 1), {7, 1}, {-1, 2}})
        scores.Add(Value::NewObject({{"i", id}, {"s", 100 - tier}, {"t", tier}}));
    data->m_variables.Set("scores", scores);
    ZT::FEScreenManager::Instance()
        ->FindScreen("TitanRewardScreen")
        ->Owner()
        .Broadcast("OnGenericScreenInit", Value(std::shared_ptr<const ZT::GenericScreenData>(data)));
    const ZT::Variables& shown = m_game.Shown("TitanRewardScreen");
    const Value rows = shown.GetVariable("scores");
    ASSERT_EQ(rows.Size(), 5u);
    EXPECT_EQ(rows[size_t(0)]["tier"], Value(1));
    EXPECT_EQ(rows[size_t(3)]["tier"], Value(2));
    EXPECT_FALSE(rows[size_t(2)]["is_active_member"].ToBool());
    EXPECT_EQ(rows[size_t(4)]["rank"], Value(2));
    EXPECT_EQ(shown.GetInt("damage_dealt"), 98);
}

TEST_F(TitanScreens, FlagsFillALevelAfterTheOther)
{
    ClanHomeScreen::Instance()->OnBuffTab();
    ZT::FEFlowController::Instance()->SendFlowEvent("ON_ENTER_CLAN");
    m_game.Step(20);
    const auto items = ClanHomeScreen::Instance()->Owner().GetAllBelow<ClanBuffItem>(true);
    ASSERT_EQ(items.size(), 3u);
    const ZT::Variables& titan = *items[0]->Get<ZT::Variables>();
    const auto section = [&](size_t index) { return items[0]->Owner().GetAllBelow<ClanBuffBarSection>(true)[index]->Get<ZT::Variables>(); };
    const auto& levels = ClanBuffParams::Instance()->m_titanDefinition->m_levels;
    const struct {
        double left;
        int known, level, segment;
        float percent;
    } cases[] = {{-1, -1, -1, 0, 7 / float(levels[0].m_tokens)},
                 {double(levels[0].m_activeTime) / 2, 0, 0, 0, 0.5f},
                 {double(levels[0].m_activeTime) + double(levels[1].m_activeTime) / 4, 0, 0, 1, 0.25f},
                 {1e7, 4, 4, 4, 1}};
    for (const auto& [left, known, level, segment, percent] : cases) {
        TellFlags("titan", left, known);
        m_game.Step(2);
        EXPECT_EQ(titan.GetInt("level"), level) << left;
        EXPECT_EQ(titan.GetInt("current_segment"), segment) << left;
        EXPECT_NEAR(section(size_t(segment))->GetFloat("percent"), percent, 0.01) << left;
        m_game.Step(200); // until the bar has moved there
        const auto view = engine::RectTransform::Of(*items[0]->Owner().FindBelow("View")).WorldCorners();
        const auto place = engine::RectTransform::Of(*section(size_t(segment))).WorldCorners();
        EXPECT_GE(place[0].x, view[0].x - 1) << left;
        EXPECT_LE(place[2].x, view[2].x + 1) << left;
    }
    EXPECT_FALSE(items[2]->Get<ZT::Variables>()->GetBool("can_donate")) << "there is no war";
    items[0]->OnDonateSmallClicked();
    m_game.Step(10);
    EXPECT_FALSE(m_game.IsAt("ClanHomeScreen")) << "he has none, and is told where they come from";
}

TEST_F(TitanScreens, TheVanOnlyLeavesWhatFits)
{
    TellFlags("hq", 1e5, 1);
    m_game.Step(2);
    auto& van = *m_game.Layer("HomeBackgroundLayer").GetAllBelow<ClanBuffCashVanWidget>(true).at(0);
    const ZT::Variables& shown = *van.Get<ZT::Variables>();
    ASSERT_EQ(shown.GetString("state"), "COLLECT");
    PlayerResources& resources = *PlayerData::GetResources();
    const int most = PlayerData::GetBase()->GetMaxStorage(eResourceType::cash), reward = ClanBuffParams::Instance()->GetCashVanReward(0);
    const auto cash = [&] { return resources.GetResource(eResourceType::cash); };
    resources._SetResource(eResourceType::cash, most);
    van.Collect();
    EXPECT_EQ(shown.GetString("state"), "COLLECT") << "nothing fits";
    resources._SetResource(eResourceType::cash, most - reward / 2);
    van.Collect();
    EXPECT_EQ(cash(), most - reward / 2) << "he is asked first";
    ConfirmationDialog::Instance()->OnYesClicked();
    EXPECT_EQ(cash(), most);
    EXPECT_EQ(shown.GetString("state"), "COOLDOWN");
    m_game.Wait(double(ClanBuffParams::Instance()->m_cashVanCooldown) + 2);
    m_game.Step(2);
    EXPECT_EQ(shown.GetString("state"), "COLLECT");
}

TEST_F(TitanScreens, AFingerOnTheFlagsMovesTheirBarAndTheList)
{
    ClanHomeScreen::Instance()->OnBuffTab();
    ZT::FEFlowController::Instance()->SendFlowEvent("ON_ENTER_CLAN");
    m_game.Step(20);
    const auto view = ClanHomeScreen::Instance()->Owner().GetAllBelow<ClanBuffItem>(true).at(0)->Owner().FindBelow("View");
    engine::RectTransform &bar = *view->Get<engine::ScrollView>()->Content(),
                          &list = *view->Parent()->GetAbove<engine::ScrollView>()->Content();
    const engine::Vector3 barBefore = bar.LocalPosition(), listBefore = list.LocalPosition();
    const engine::Vector3 middle = engine::RectTransform::Of(*view).WorldCentre();
    const engine::Vector2 from(middle.x, middle.y);
    engine::Pointer().Drag(from, from + engine::Vector2(-60, 80));
    m_game.Step(30);
    EXPECT_LT(bar.LocalPosition().x, barBefore.x);
    EXPECT_GT(list.LocalPosition().y, listBefore.y);
}

TEST_F(TitanScreens, CallFromBehindTheirTab)
{
    ZT::FEFlowController::Instance()->SendFlowEvent("ON_ENTER_CLAN");
    m_game.Step(20);
    ASSERT_TRUE(m_game.IsAt("ClanHomeScreen"));
    ClanHomeScreen::Instance()->OnMembersTab();
    const auto pip = [&] { return m_game.Shown("ClanHomeScreen").GetString("titan_tab_pip"); };
    EXPECT_EQ(pip(), "INACTIVE");
    Tell("ACTIVE", ServerTime::GetCurrentTimeInSeconds() + 600, 450, 0);
    EXPECT_EQ(pip(), "FUEL");
    ClanHomeScreen::Instance()->OnTitanTab();
    EXPECT_EQ(pip(), "");
}
