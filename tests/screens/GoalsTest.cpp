#include "GameScreens.h"
#include "player/base/BaseData.h"
#include "player/goals/PlayerStats.h"
#include "player/PlayerResources.h"
#include "screens/goals/AchievementScreen.h"
#include "screens/goals/InboxItem.h"
#include "screens/goals/PeriodicTaskItem.h"
#include "screens/shop/MailboxScreen.h"
#include "ui/shared/ConfirmationDialog.h"
#include <gtest/gtest.h>

namespace {

struct Goals : GameScreens {
    Goals(const std::string& achievements, int stronghold, int campaign)
    {
        Push("setPlayerLevel", R"({"level":0})");
        Push("setPlayerCampaign", fmt::format(R"({{"campaign":{}}})", campaign));
        Push("setPlayerBase",
             fmt::format(R"({{"stronghold":[{{"plot":0,"level":{}}}],"cash_farm":[{{"plot":1,"level":0}}]}})", stronghold));
        Push("setPlayerResources", R"({"cash":100,"gems":50})");
        Push("setPlayerStats", fmt::format(R"({{"heroes_trained":1,"achievements":{{{}}},
            "daily_tasks":{{"expire_ts":{},"complete_all":{{"reward":{{"gems":15}}}},"tasks":[
                {{"type":"train_crew","target":2,"start":0,"reward":{{"recruits":8}}}},
                {{"type":"collect_farm","target":3,"progress":3,"reward":{{"cash":300}}}},
                {{"type":"levelup_crew","target":3,"progress":5,"reward":{{"gems":7}}}}]}},
            "weekly_tasks":{{"expire_ts":{},"tasks":[{{"type":"earn_metal","target":9,"progress":1,"reward":{{"gems":20}}}}]}}}})",
                                           achievements, int(START) + 30'000, int(START) + 300'000));
        ZT::FEFlowController::Instance()->SendFlowEvent("ON_HOME");
        Open("ON_ENTER_ACHIEVEMENTS");
    }
    void Open(const char* event)
    {
        Step(20);
        ZT::FEFlowController::Instance()->SendFlowEvent(event);
        Step(20);
    }
    std::string Get(const char* variable) const { return Shown("AchievementsScreen").GetString(variable); }
    std::vector<std::string> DailyTasks() const
    {
        std::vector<std::string> tasks;
        for (const auto& row : Find("AchievementsLayer", "Tasks/Low/Daily/Tasks/Content/Rows").GetAllBelow<PeriodicTaskItem>())
            tasks.push_back(engine::EnumText(row->Task->Type));
        return tasks;
    }
};

}

TEST(GoalsScreen, CountsWhatCanBeCollected)
{
    const Goals game("", 1, 5); // the first two are reached, the third isn't, the fourth is
    EXPECT_EQ(game.Get("num_sequential_goal_collects"), "2");
    EXPECT_EQ(game.Get("num_achievement_goal_collects"), "3");
    EXPECT_EQ(game.Get("next_goal_hint"), "TEXT_TutorialGoalHint_campaign_prog_0");
    EXPECT_EQ(game.Get("num_achievement_collects"), "1") << "the cash farm";
    EXPECT_EQ(game.Get("has_achievement_collects"), "False") << "the next goal comes first";
}

TEST(GoalsScreen, ShowsTheTasksOnceAllGoalsAreReached)
{
    Goals game(R"("campaign_prog":2,"hq_upg":1,"train_num":1,"hero_train":1,"hero_lvl":1,"cashf_upg":1,"raids_won":1,"hero_asc":1)", 2, 9);
    EXPECT_EQ(game.Get("tab_state"), "GOALS");
    EXPECT_EQ(game.Get("has_later_goals"), "False");
    EXPECT_EQ(game.Get("goals_reached"), "9") << "the last one waits to be collected";
    game.Press("AchievementsLayer", "Goals/Low/Button/More/Collect");
    EXPECT_EQ(game.Get("has_finished_goals"), "True");
    EXPECT_EQ(game.Get("tab_state"), "GOALS") << "until the player moves on";
    game.Open("ON_BACK");
    game.Open("ON_ENTER_ACHIEVEMENTS");
    EXPECT_EQ(game.Get("tab_state"), "TASKS");
    EXPECT_EQ(game.Get("tab"), "DAILY");

    // One that is collected moves to the end, and pays once.
    EXPECT_EQ(game.DailyTasks(), (std::vector<std::string>{"collect_farm", "levelup_crew", "train_crew"}));
    const auto first = game.Find("AchievementsLayer", "Tasks/Low/Daily/Tasks/Content/Rows").GetBelow<PeriodicTaskItem>();
    const auto task = first->Task;
    game.Press("AchievementsLayer", "Tasks/Low/Daily/Tasks/Content/Rows/0/Collect");
    EXPECT_EQ(game.DailyTasks(), (std::vector<std::string>{"levelup_crew", "train_crew", "collect_farm"}));
    EXPECT_EQ(PlayerData::GetResources()->GetResource(eResourceType::cash), 400);
    first->Refresh(task); // as if the row had not followed yet
    first->GetAbove<AchievementScreen>()->CollectTask(first);
    EXPECT_EQ(PlayerData::GetResources()->GetResource(eResourceType::cash), 400);
}

TEST(Inbox, TakesOneAnswerOrSeveral)
{
    GameScreens game;
    const auto letter = [](const char* id, int expires, bool several) {
        return fmt::format(R"({{"tag":"{}","ts":5,"expire":1900000000,"locations":["inbox"],"expire_ts":{},"type":"SURVEY","survey_id":"{}",
                               "multi_options":{},"options":["a","b","c","d"]}})",
                           id, expires, id, several);
    };
    const int now = int(Player::START);
    game.Push("SetMail", fmt::format(R"({{"mail":[{},{},{}]}})", letter("one", now + 99, false), letter("old", now - 1, false),
                                     letter("many", now + 99, true)));
    ZT::FEFlowController::Instance()->SendFlowEvent("ON_HOME");
    game.Step(20);
    ZT::FEFlowController::Instance()->SendFlowEvent("ON_ENTER_INBOX");
    game.Step(20);
    EXPECT_EQ(game.Shown("InboxScreen").GetVariable("mail").Size(), 2u) << "one is over";
    for (const auto& [row, answers] : {std::pair("List/Content/Rows/0", "3"), std::pair("List/Content/Rows/1", "1,3")}) {
        game.Press("InboxLayer", row);
        game.Step(20);
        for (const char* answer : {"1", "3"})
            game.Press("InboxLayer", fmt::format("Message/Survey/Answers/Content/Rows/{}", answer).c_str());
        EXPECT_EQ(game.Find("InboxLayer", "Message").Get<InboxItem>()->GetSurveyAnswers(), answers);
        game.Press("InboxLayer", "Message/Survey/Back");
    }
    EXPECT_EQ(game.Shown("InboxScreen").GetInt("num_new", -1), 0);
    game.Press("InboxLayer", "List/Content/Rows/0");
    game.Step(10);
    game.Press("InboxLayer", "Message/Survey/Answers/Content/Rows/2");
    game.Press("InboxLayer", "Message/Survey/Send");
    EXPECT_EQ(PlayerData::GetMailbox()->GetMail("inbox", false).size(), 2u) << "it is gone";
}

TEST(Inbox, StaysOpenWhenAPrizeIsTaken)
{
    GameScreens game;
    game.Push("SetMail", R"({"mail":[{"tag":"mission:Docks_2","ts":1,"expire":9e9,"read":false,"locations":["Docks_2"],
                                      "_screen":"CampaignRewardsScreen","rewards":{"gems":20}}]})");
    ZT::FEFlowController::Instance()->SetState("Inbox");
    game.Step(20);
    game.Press("InboxLayer", "List/Content/Prizes/0");
    game.Step(40);
    ASSERT_TRUE(game.IsAt("CampaignRewardsScreen"));
    game.Press("CampaignRewardsLayer", "Collect");
    game.Step(40);
    EXPECT_TRUE(game.IsAt("InboxScreen"));
    EXPECT_FALSE(game.Find("InboxLayer", "List/Content/Prizes").IsActive()) << "it was the only one";
}

TEST(Inbox, KeepsAPrizeThatThereIsNoRoomFor)
{
    for (const char* tag : {"star_chest:0:0", "enemy_chest:1", "hero_chest:1"}) {
        SCOPED_TRACE(tag);
        GameScreens game;
        game.Push("SetMail", fmt::format(R"({{"mail":[{{"tag":"{}","ts":1,"expire":9e9,"read":false,"locations":["chest_collect"],
                                          "_screen":"CampaignRewardsScreen","rewards":{{"cash":9000000}}}}]}})",
                                         tag));
        for (const bool isAgreed : {false, true}) {
            ZT::FEFlowController::Instance()->SetState("Inbox");
            game.Step(20);
            game.Press("InboxLayer", "List/Content/Prizes/0");
            game.Step(40);
            game.Press("CampaignRewardsLayer", "Collect");
            game.Step(40);
            ASSERT_TRUE(game.IsAt("ConfirmationDialog"));
            const auto mail = PlayerData::GetMailbox()->GetMail("chest_collect", true);
            ASSERT_EQ(mail.size(), 1u);
            isAgreed ? ConfirmationDialog::Instance()->OnYesClicked() : ConfirmationDialog::Instance()->OnNoClicked();
            game.Step(40);
            EXPECT_TRUE(game.IsAt("InboxScreen"));
            EXPECT_TRUE(ZT::MailboxScreen::IsPostponed(mail.front())) << "it doesn't come by itself";
        }
        EXPECT_FALSE(PlayerData::GetMailbox()->HasUnreadMail("chest_collect"));
    }
}

TEST(Mailbox, AsksOnlyAboutWhatThePrizeOnShowLoses)
{
    GameScreens game;
    const auto prize = [](int number, const char* rewards) {
        return fmt::format(R"({{"tag":"enemy_chest:{}","ts":1,"expire":9e9,"read":false,"locations":["chest_collect"],
                               "_screen":"CampaignRewardsScreen","rewards":{}}})",
                           number, rewards);
    };
    PlayerData::GetResources()->_SetResource(eResourceType::cash, PlayerData::GetBase()->GetMaxStorage(eResourceType::cash));
    game.Push("SetMail", fmt::format(R"({{"mail":[{},{}]}})", prize(1, R"({"cash":700})"), prize(2, R"({"cash":50})")));
    ZT::MailboxScreen::InitScreen(PlayerData::GetMailbox()->GetMail("chest_collect", true), true);
    ZT::FEScreenManager::Instance()->PushScreen("MailboxScreen");
    std::set<std::string> lost;
    for (int i = 0; i < 2; ++i) {
        game.Step(40);
        game.Press("CampaignRewardsLayer", "Collect");
        game.Step(40);
        ASSERT_TRUE(game.IsAt("ConfirmationDialog"));
        lost.insert(game.Shown("ConfirmationDialog").GetString("message"));
        ConfirmationDialog::Instance()->OnYesClicked();
    }
    const auto body = [](const char* goods) {
        return ZT::Localization::Format("TEXT_NoRoomBody", fmt::format("{} {}", goods, ZT::Localization::Get("TEXT_ResourceName_cash")));
    };
    EXPECT_EQ(lost, (std::set<std::string>{body("700"), body("50")}));
}
