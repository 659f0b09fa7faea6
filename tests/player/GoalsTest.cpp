#include "engine/core/Json.h"
#include "engine/storage/Files.h"
#include "foundation/serialiser/DictWriter.h"
#include "foundation/storage/PerPlayerPrefs.h"
#include "foundation/text/Localization.h"
#include "gamedata/heroes/HeroParams.h"
#include "gamedata/heroes/LevelingParams.h"
#include "Player.h"
#include "player/goals/PlayerEvents.h"
#include "player/goals/PlayerStats.h"
#include "player/PlayerResources.h"
#include "player/roster/RosterHero.h"
#include "report/AeoEvents.h"
#include <gtest/gtest.h>

using engine::Value, ZT::Localization;
using enum AchievementParams::eAchievementId;

class Goals : public testing::Test {
protected:
    Goals()
    {
        Localization::Set("en", engine::ReadFile("content/texts/en.txt"), false);
        ZT::PerPlayerPrefs::SetPlayerIdSource([] { return 7; });
        ServerTransactionController::SetLogMethod([this](std::string_view label, std::string_view name) {
            if (label.ends_with("SendTransaction")) m_sent += std::string(name) + " ";
        });
    }
    std::string Sent() { return std::exchange(m_sent, ""); }
    const Achievement& Get(AchievementParams::eAchievementId id) { return *m_stats.GetAchievement(id); }
    Value Progress() // what the next batch of daily tasks would hold
    {
        const Value updates = Value::NewObject();
        for (const auto& task : m_stats.m_dailyTasks.Tasks) task->AddAndClearUpdates(updates);
        return updates;
    }

    Player m_player;
    PlayerStats& m_stats = *PlayerData::GetStats();
    std::string m_sent;
};

TEST_F(Goals, TheFirstDistrictsFifthMissionIsAMilestone)
{
    AeoEvents& events = m_player.m_world.Create("Events").Add<AeoEvents>();
    for (const auto& [mission, won, isMilestone] :
         {std::tuple("Docks_4", true, false), {"Docks_5", false, false}, {"Docks_5", true, true}, {"Docks_6", true, true}}) {
        events.OnFinishLevel(0, won, mission);
        EXPECT_EQ(events.IsEventComplete(AeoEvents::eEvent::Engage30Beat5_aeo), isMilestone) << mission;
    }
}

TEST_F(Goals, AchievementsFollowThePlayersState)
{
    EXPECT_FALSE(Get(hq_upg).IsActive()) << "the server hasn't told it yet";
    m_player.Push("setPlayerBase", R"({"stronghold":[{"plot":0,"level":1}],"training_camp":[{"plot":1,"level":0},{"plot":2,"level":-1}]})");
    m_player.Push("setPlayerCampaign", R"({"campaign":5})");
    m_player.Push("setPlayerStats", R"({"heroes_summoned":1500,"raids_won":2,"clan_helps":7,"achievements":{"hero_sum":4,"raids_won":5}})");
    const struct {
        AchievementParams::eAchievementId id;
        bool isComplete;
        const char *name, *description, *progress;
    } cases[] = {
        {hq_upg, true, "TEXT_AchievementName_hq_upg_1", "Bring the Stronghold to level 2", "2 / 2"},
        {cashf_upg, false, "TEXT_AchievementName_cashf_upg_1", "Bring the Cash Farm to level 2", "0 / 2"},
        {train_num, true, "TEXT_AchievementName_train_num_1", "Build a Training Camp", "1 / 1"},
        {hero_sum, true, "TEXT_AchievementName_hero_sum_5", "Make 400 calls", "1.5K / 400"},
        {clan_helps, true, "TEXT_AchievementName_clan_helps_1", "Help your clan 5 times", "7 / 5"},
        {campaign_prog, true, "TEXT_AchievementName_campaign_prog_1", "Win 5 missions of the campaign", "5 / 5"},
    };
    for (const auto& one : cases) {
        const Achievement& achievement = Get(one.id);
        EXPECT_EQ(achievement.IsComplete(), one.isComplete) << one.name;
        EXPECT_EQ(achievement.GetName(), one.name);
        EXPECT_TRUE(Localization::Exists(achievement.GetName())) << one.name;
        EXPECT_EQ(achievement.GetDescription(), one.description);
        EXPECT_EQ(achievement.GetProgressString(), one.progress);
    }
    EXPECT_FALSE(Get(raids_won).IsActive()) << "all tiers are collected";
    EXPECT_EQ(Get(raids_won).GetName(), "TEXT_AchievementName_raids_won_5");
    EXPECT_EQ(m_stats.GetNumAchievementsToCollect(), 5);
}

TEST_F(Goals, AnAscendedHeroKeepsWhatHeHadReached)
{
    const auto hero = std::ranges::find_if(HeroParams::Instance()->m_heroes, [](const auto& one) { return !one->IsTrainer(); });
    const int before = LevelingParams::Instance()->GetRarityDef((*hero)->m_rarity)->m_maxLevelPerAscension[0];
    const auto heroId = [this](AchievementParams::eAchievementId id) {
        ZT::DictWriter writer;
        m_stats.GetAchievement(id)->AddLogicData(writer);
        return writer.GetHashtable()["hero_id"].ToText();
    };
    const auto& level = dynamic_cast<const SimpleTargetAchievement&>(Get(hero_lvl));
    m_player.Push("setRoster", fmt::format(R"({{"heroes":{{"a":{{"d":"{0}"}},"b":{{"d":"{0}"}},"c":{{"d":"{0}"}}}}}})", (*hero)->m_id));
    EXPECT_EQ(level.GetProgress(), 1);
    EXPECT_EQ(heroId(hero_lvl), "");
    m_player.Push("updateRoster", R"({"heroes":{"b":{"a":1},"c":{"a":1}}})");
    EXPECT_EQ(level.GetProgress(), before + 1);
    EXPECT_EQ(heroId(hero_lvl), "b");
    EXPECT_EQ(heroId(hero_asc), "b");
}

TEST_F(Goals, LeadFromOneToTheNext)
{
    const auto& goals = AchievementParams::Instance()->m_tutorialGoals;
    const Value levels = Value::NewObject();
    const std::string tasks = R"("daily_tasks":{"tasks":[{"type":"train_crew"}]},"weekly_tasks":{"tasks":[{"type":"train_crew"}]})";
    for (const auto& goal : goals) {
        m_player.Push("setPlayerStats", fmt::format(R"({{"achievements":{},{}}})", engine::WriteJson(levels), tasks));
        EXPECT_EQ(m_stats.GetNextGoal(), m_stats.GetAchievement(goal.m_achievementId));
        EXPECT_FALSE(m_stats.AreDailyTasksActive());
        levels.Set(engine::EnumText(goal.m_achievementId), goal.m_index + 1);
    }
    m_stats._CompleteAchievement(goals.back().m_achievementId);
    EXPECT_FALSE(m_stats.GetNextGoal());
    EXPECT_TRUE(m_stats.AreDailyTasksActive());
}

TEST_F(Goals, TasksCountWhatHappensHereAndTellTheServerNowAndThen)
{
    m_player.Push("setPlayerResources", R"({"cash":500})");
    m_player.Push("setPlayerStats", R"({"enemies_killed":130,"daily_tasks":{"tasks":[
        {"type":"campaign_missions","target":5,"progress":1,"reward":{"gems":5}},{"type":"earn_cash","target":1000,"progress":900},
        {"type":"kill_crew","target":50,"start":100},{"type":"use_battle_items","target":2,"collected":true},
        {"type":"complete_all"},{"type":"bake_cakes"},{"target":3},null],"complete_all":{"target":99,"reward":{"gems":50}}}})");
    auto& list = m_stats.m_dailyTasks;
    ASSERT_EQ(list.Tasks.size(), 4u);
    EXPECT_EQ(list.CompleteAllTask->GetTarget(), 4);
    EXPECT_EQ(list.CompleteAllTask->GetProgress(), 1);
    EXPECT_EQ(list.Tasks[2]->GetItemData().m_progression, "30/50");

    m_stats.OnCampaignMissionCompleted(3, 2);
    m_stats.OnCampaignMissionCompleted(4, 1);
    m_stats.OnRaidComplete(true);
    PlayerData::GetResources()->_SetResource(eResourceType::cash, 200); // a loss counts nothing
    PlayerData::GetResources()->_SetResource(eResourceType::cash, 500);
    PlayerData::GetResources()->_SetResource(eResourceType::cash, 900); // it is complete already
    EXPECT_EQ(engine::WriteJson(Progress()), R"({"campaign_missions":4,"earn_cash":1200})");
    EXPECT_EQ(Progress().Size(), 0u) << "told once";

    Sent();
    m_player.Wait(10);
    m_stats.UpdateTaskProgress(false);
    EXPECT_EQ(Sent(), "") << "there is nothing new";
    m_stats.OnCampaignMissionCompleted(5, 3);
    m_stats.UpdateTaskProgress(false);
    EXPECT_EQ(Sent(), "") << "too soon";
    m_player.Wait(5);
    m_stats.UpdateTaskProgress(false);
    EXPECT_EQ(Sent(), "bulkUpdateTaskProgress ");
    EXPECT_EQ(list.Tasks[0]->GetItemData().m_progression, "5/5");
    EXPECT_TRUE(list.Tasks[0]->CanCollect());
    EXPECT_EQ(list.GetNumTasksReadyToCollect(), 0) << "the list has no time";
}

TEST_F(Goals, TaskListsAreAskedForWhenTheyExpire)
{
    const auto push = [this](double expiry) {
        m_player.Push("setPlayerStats",
                      fmt::format(R"({{"daily_tasks":{{"expire_ts":{},"tasks":[{{"type":"win_raids"}}]}}}})", int(expiry)));
    };
    push(Player::START + 100);
    EXPECT_TRUE(m_stats.HasUnseenTasks());
    m_stats.RecordSeenNewTasks();
    m_player.Push("setPlayerStats", "{}");
    EXPECT_FALSE(m_stats.HasUnseenTasks());
    EXPECT_EQ(m_stats.m_dailyTasks.GetNumTasksReadyToCollect(), 1) << "nothing is asked for";
    EXPECT_EQ(m_stats.GetNumToCollect(), 0) << "nobody sees them before the last goal";
    push(Player::START + 200);
    EXPECT_TRUE(m_stats.HasUnseenTasks());
    Sent();
    m_player.Wait(150);
    EXPECT_EQ(Sent(), "") << "the first list is gone";
    m_player.Wait(51);
    EXPECT_EQ(Sent(), "refreshDailyTasks ");
    push(Player::START);
    EXPECT_EQ(Sent(), "");
    m_player.Wait(0.1);
    EXPECT_EQ(Sent(), "refreshDailyTasks ");
    push(Player::START + 9000);
    ServerTime::Instance()->SetServerTimestamp(Player::START + 9001, Player::START, Player::START, "test");
    for (int frame = 0; frame < 3; ++frame) m_player.Wait(0.1);
    EXPECT_EQ(Sent(), "refreshDailyTasks ") << "the server's clock tells, not this machine's";
}

TEST_F(Goals, ChestsKnowTheirState)
{
    using enum PlayerStats::MissionChest::eState;
    const struct {
        const char* json;
        PlayerStats::MissionChest::eState state;
    } cases[] = {
        {R"({"ts":0,"count":3,"target":3})", COMPLETE}, {R"({"ts":9,"count":3,"target":3})", COOLDOWN}, {R"({"target":3})", ACTIVE}};
    for (const auto& one : cases) {
        m_player.Push("setPlayerStats", fmt::format(R"({{"hero_chest":{}}})", one.json));
        EXPECT_EQ(m_stats.m_heroChest.State, one.state) << one.json;
        EXPECT_EQ(m_stats.m_heroChest.m_color, eElement::NUM);
    }
}

TEST_F(Goals, QuestsOpenAndClose)
{
    PlayerEvents& events = *PlayerData::GetEvents();
    const auto at = [](double seconds) { return Player::START + seconds; };
    m_player.Push("setQuests", fmt::format(R"({{"quests":[{{"id":1,"def_id":"scrap_run","start_time":{0},"finish_time":{2}}},
        {{"id":2,"def_id":"vault","start_time":{2},"finish_time":{3}}},{{"id":3,"def_id":"big_game","start_time":{1},"finish_time":{2}}},
        {{"id":4,"def_id":"forgotten","start_time":{0},"finish_time":{1}}}]}})",
                                           at(-50), at(100), at(200), at(300)));
    EXPECT_EQ(events.GetNewQuestCount(), 2);
    EXPECT_EQ(events.GetNextQuestTime("big_game"), at(100));
    EXPECT_EQ(events.GetNextQuestTime("scrap_run"), -1);
    EXPECT_EQ(events.GetNextRareQuestTime(), at(200)) << "in the server's order";
    EXPECT_EQ(events.GetQuest(1)->GetName(), "The Scrap Run");

    EXPECT_ANY_THROW(m_player.Push("setQuestProgress", R"({"17":1,"4":2,"x":1})"));
    EXPECT_EQ(events.GetQuest(4)->m_progress, 2);
    EXPECT_EQ(events.GetNewQuestCount(), 1);
    events.UpdateQuestScreenTime();
    EXPECT_EQ(events.GetNewQuestCount(), 0);
    m_player.Wait(150);
    EXPECT_EQ(events.GetNewQuestCount(), 1);
    EXPECT_EQ(events.GetOpenQuestDefinitions(), (std::vector<std::string>{"scrap_run", "vault", "big_game"}));
}
