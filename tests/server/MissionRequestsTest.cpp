// What the server hears when a mission has ended, and when something is collected.
#include "requests/MissionRequests.h"
#include "../player/Player.h"
#include "battle/actors/M3PlayerTeam.h"
#include "battle/board/Match3Controller.h"
#include "battle/rules/GameplayTracker.h"
#include "engine/core/Json.h"
#include "gamedata/missions/MissionParams.h"
#include "mission/MissionController.h"
#include "player/PlayerProgress.h"
#include "player/PlayerResources.h"
#include "player/roster/RosterData.h"
#include "requests/BattleReport.h"
#include "requests/GoalRequests.h"
#include "Shown.h"
#include <gtest/gtest.h>

using engine::Value;

class MissionRequests : public testing::Test {
protected:
    MissionRequests()
    {
        m_player.m_world.Instantiate("Battle/Rules");
        m_player.m_world.Instantiate("Management/Mission");
        m_player.m_world.Create("Board").Add<Match3Controller>();
        m_player.Push("setRoster", R"({"heroes":{"h1":{"d":"clutch"},"h2":{"d":"pepper"}},"teams":{"1":["h1","h2"]}})");
        M3PlayerTeam& team = *M3PlayerTeam::Instance();
        team.Init(PlayerData::GetRoster()->GetHeroes(), {});
        team.Heroes.at(0)->Health = -5;
        team.BattleItems[1] = {.m_id = eResourceType::b1_1, .m_count = 3, .m_spent = 2};
        team.BattleItems[2] = {.m_id = eResourceType::b1_2, .m_count = 1};
        PlayerData::GetStats()->m_campaignMissionCompleteEvent.Add(
            [this](int mission, int count) { m_won += Value(mission * 100 + count).ToText() + " "; });
    }
    Player m_player;
    BattleReport Report(bool won = true, const std::string& team = "1")
    {
        BattleReport report = MissionController::Instance()->TakeReport();
        report.m_state = won ? eMissionState::Won : eMissionState::Lost;
        report.m_teamId = team;
        report.m_enemiesKilledByColour = {1, 2, 0, 3, 0};
        return report;
    }
    std::string m_won; // missions and how often
};

TEST_F(MissionRequests, TellHowTheBattleWent)
{
    Shown<CompleteLevelLogic> request("Docks_1", 4, Report());
    const Value body = request.Body();
    EXPECT_EQ(m_won, "401 ");
    EXPECT_EQ(engine::WriteJson(body["items"]), R"({"b1_1":2,"b1_2":0})");
    EXPECT_EQ(engine::WriteJson(body["colors_killed"]), R"({"Red":1,"Green":2,"Blue":0,"Purple":3,"Yellow":0})");
    EXPECT_EQ(engine::WriteJson(body["heroes_used"]), R"(["clutch","pepper"])");
    EXPECT_EQ(body["heroes_alive"], Value(1));
    const auto& heroes = M3PlayerTeam::Instance()->Heroes;
    EXPECT_FLOAT_EQ(body["health_percent"].ToFloat(), heroes[1]->Health / float(heroes[0]->HealthStat() + heroes[1]->HealthStat()));
    EXPECT_EQ(body["team_power"], Value(PlayerData::GetRoster()->GetTeamPower("1")));
    EXPECT_EQ(body["clan_id"], Value(-1));
    EXPECT_TRUE(body["attack_stats"].IsObject());
    EXPECT_FALSE(body.Contains("fps_bracket")) << "nobody measures";
    EXPECT_TRUE(request.Respond("{}"));

    EXPECT_EQ((Shown<CompleteLevelLogic>("Docks_1", 4, Report(false, "preset")).Body()["team_power"]), body["team_power"])
        << "of whoever fought";
    EXPECT_EQ(m_won, "401 ") << "a loss is no win";
    M3PlayerTeam::Instance()->Heroes.clear();
    EXPECT_EQ((Shown<CompleteLevelLogic>("Docks_1", 4, Report(false, "preset")).Body()["health_percent"]), Value(0));
}

TEST_F(MissionRequests, QuestsThatAreGoneCanStillBeFinished)
{
    m_player.Push("setQuests", R"({"quests":[{"id":7,"def_id":"vault"}]})");
    int ended = 0;
    PlayerData::GetStats()->m_heistMissionCompleteEvent.Add([&](bool) { ++ended; });
    for (const int quest : {7, 8}) {
        Shown<FinishQuestMissionLogic> request(quest, 9, Report());
        const Value body = request.Body();
        EXPECT_EQ(body["quest_id"], Value(quest));
        EXPECT_FALSE(body.Contains("clan_id"));
        EXPECT_TRUE(request.Respond("{}"));
    }
    EXPECT_EQ(ended, 2);
    EXPECT_EQ(m_won, "");
}

TEST_F(MissionRequests, WinsWithoutABattleCountAsMany)
{
    const MissionParams& missions = *MissionParams::Instance();
    AutoWinLevelLogic(*missions.m_missions.at(2), "1", 3);
    AutoWinLevelLogic(*missions.m_questMissions.at(0), "1", 3);
    EXPECT_EQ(m_won, "203 ");
}

TEST_F(MissionRequests, FlasksAndStarChestsWorkAtOnce)
{
    m_player.Push("setPlayerResources", fmt::format(R"({{"raid_flasks":2,"raid_fuel":{0},"titan_fuel":{0}}})", Player::START));
    const PlayerResources& resources = *PlayerData::GetResources();
    EXPECT_EQ(Shown<UseFuelFlaskLogic>(eResourceType::raid_flasks).Body()["flask_type"].ToText(), "raid_flasks");
    EXPECT_EQ(resources.GetResource(eResourceType::raid_flasks), 1);
    EXPECT_GT(resources.GetFuel(PlayerResources::eFuelType::raid_fuel), 0);
    EXPECT_EQ(resources.GetFuel(PlayerResources::eFuelType::titan_fuel), 0);
    for (const int level : {1, 2, 3, 3}) {
        EXPECT_EQ(Shown<CollectStarChest>(5).Body()["district_index"], Value(5));
        EXPECT_EQ(PlayerData::GetProgress()->GetStarChestLevel(5), level);
    }
}

TEST_F(MissionRequests, RewardsAreThereWhenTheyAreCollected)
{
    m_player.Push("setPlayerBase", R"({"stronghold":[{"plot":0,"level":5}]})");
    m_player.Push("setPlayerStats", R"({"achievements":{"hq_upg":2},
        "daily_tasks":{"tasks":[{"type":"train_crew","reward":{"gems":7}}],"complete_all":{"reward":{"gems":100}}},
        "weekly_tasks":{"tasks":[{"type":"complete_all_daily_tasks","target":5}]}})");
    PlayerStats& stats = *PlayerData::GetStats();
    const auto achievement = stats.GetAchievement(AchievementParams::eAchievementId::hq_upg);
    const int reward = achievement->GetReward().GetResourceCost(eResourceType::gems);
    ASSERT_GT(reward, 0);
    const auto collect = std::make_shared<Shown<CollectAchievementLogic>>(achievement->GetId());
    collect->Submit();
    EXPECT_EQ(collect->Body()["level"], Value(2)) << "as it was";
    EXPECT_EQ(achievement->Level(), 3);
    const auto gems = [] { return PlayerData::GetResources()->GetResource(eResourceType::gems); };
    EXPECT_EQ(gems(), reward);

    auto& daily = stats.m_dailyTasks;
    EXPECT_FALSE(daily.CompleteAllTask->CanCollect());
    std::make_shared<CollectTaskLogic>(daily, daily.Tasks.at(0))->Submit();
    EXPECT_EQ(gems(), reward + 7);
    EXPECT_TRUE(daily.CompleteAllTask->CanCollect());
    const auto all = std::make_shared<Shown<CollectTaskLogic>>(daily, daily.CompleteAllTask);
    all->Submit();
    EXPECT_EQ(all->Body()["task_type"].ToText(), "complete_all");
    EXPECT_EQ(gems(), reward + 107);
    EXPECT_EQ(stats.m_weeklyTasks.Tasks.at(0)->GetItemData().m_progression, "1/5");
    m_player.Push("setPlayerStats", R"({"daily_tasks":{}})");
    EXPECT_TRUE(all->Respond("{}")) << "also when the list is another one by then";
}
