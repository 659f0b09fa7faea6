#include "Home.h"
#include "mission/MissionController.h"
#include "player/PlayerResources.h"
#include "screens/base/quests/QuestMissionSelectScreen.h"
#include "screens/base/quests/QuestSelectScreen.h"
#include "ui/dd/Variables.h"
#include <gtest/gtest.h>

using engine::Pointer;

namespace {

struct Quests : Home {
    Quests()
    {
        m_world.Create("missions").Add<MissionController>();
        std::string quests;
        const auto add = [&](int id, const char* definition, int start, int finish, int progress) {
            quests += fmt::format(R"({}{{"id":{},"def_id":"{}","start_time":{},"finish_time":{},"progress":{}}})",
                                  quests.empty() ? "" : ",", id, definition, START + start, START + finish, progress);
        };
        add(1, "scrap_run", -100, 9000, 1);
        add(2, "nobody_knows", -100, 9000, 0);
        add(3, "vault", -100, 9000, 0);
        add(4, "high_water", 5000, 9000, 0); // not announced
        add(5, "moon_over", -900, -100, 0);  // over
        Push("setQuests", "{\"quests\":[" + quests + "]}");
        ZT::FEFlowController::Instance()->SendFlowEvent("ON_ENTER_QUESTS");
        Step(10);
    }
    template <class T> std::vector<std::string> All(const char* layer, const char* variable)
    {
        std::vector<std::string> values;
        for (const auto& item : Layer(layer).GetAllBelow<T>()) values.push_back(item->template Get<ZT::Variables>()->GetString(variable));
        return values;
    }
};

}

TEST(Quests, LeadIntoTheirNextMission)
{
    Quests game;
    EXPECT_EQ(game.All<QuestButton>("QuestSelectLayer", "id"), (std::vector<std::string>{"scrap_run", "vault"}));
    EXPECT_EQ(game.All<QuestButton>("QuestSelectLayer", "is_new"), (std::vector<std::string>{"False", "True"}));
    Pointer().Click(game.Layer("QuestSelectLayer").GetBelow<QuestButton>()->Owner());
    game.Step(20);
    ASSERT_TRUE(game.IsAt("QuestMissionSelectScreen"));
    EXPECT_EQ(game.All<QuestMissionButton>("QuestMissionSelectLayer", "state"),
              (std::vector<std::string>{"Completed", "Unlocked", "Locked"}));
    const auto missions = game.Layer("QuestMissionSelectLayer").GetAllBelow<QuestMissionButton>();
    const auto canAfford = [&] { return missions[1]->Get<ZT::Variables>()->GetBool("can_afford"); };
    EXPECT_TRUE(canAfford());
    PlayerData::GetResources()->_EmptyFuel(PlayerResources::eFuelType::campaign_fuel, true);
    EXPECT_FALSE(canAfford());
    missions[2]->OnSelect();
    EXPECT_FALSE(MissionController::Instance()->CurrentMission) << "it is locked";
    missions[1]->OnSelect();
    game.Step(10);
    EXPECT_EQ(MissionController::Instance()->CurrentMission->m_id, "Quest_scrap_run_2");
    EXPECT_TRUE(game.IsAt("EditTeamScreen"));

    MissionController::Instance()->ShowFailedMissionTips = true;
    ZT::FEFlowController::Instance()->SetState("AfterQuest");
    game.Step(20);
    EXPECT_TRUE(game.IsAt("MissionFailedTipsDialog"));
    EXPECT_FALSE(MissionController::Instance()->ShowFailedMissionTips) << "the next mission has its own";
    ZT::FEFlowController::Instance()->SetState("QuestTeam");
    game.Step(20);

    game.Push("setQuests", R"({"quests":[]})");
    ZT::FEFlowController::Instance()->SendFlowEvent("ON_BACK");
    game.Step(20);
    EXPECT_TRUE(game.IsAt("QuestSelectScreen")) << "the quest has ended meanwhile";
}
