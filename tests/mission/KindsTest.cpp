// How missions of each kind end, and what the server hears of it.
#include "../server/Shown.h"
#include "engine/core/Describe.h"
#include "mission/MissionTools.h"
#include "player/clan/PlayerClanData.h"
#include "player/versus/WarData.h"
#include "requests/BattleReport.h"
#include "requests/VersusRequests.h"
#include "server/ServerTime.h"
#include "server/ServerTransactionController.h"
#include "Simulation.h"
#include <gtest/gtest.h>

class MissionKinds : public testing::Test {
protected:
    MissionKinds()
    {
        ServerTransactionController::SetLogMethod([this](std::string_view label, std::string_view name) {
            if (label.ends_with("SendTransaction")) m_sent.append(name).append(" ");
        });
    }
    static MissionController& Mission() { return *MissionController::Instance(); }
    static void Push(const char* command, const std::string& json)
    {
        ServerTransactionController::Instance()->ProcessClientCommand(command, json, nullptr);
    }
    void Begin(eMissionType type)
    {
        m_simulation.m_battle.Prepare(1);
        switch (type) {
        case eMissionType::Campaign: Mission().InitMission("Docks_2", 0); break;
        case eMissionType::Quest: Mission().InitQuest(0, 0, MissionParams::Instance()->m_questMissions.front()->m_id); break;
        case eMissionType::Raid: BeginRaid(Mission(), m_crews, 1000); break;
        case eMissionType::Titan: BeginTitan(Mission(), m_crews, 1000); break;
        case eMissionType::Race: Mission().InitRace(); break;
        case eMissionType::Tutorial: Mission().InitTutorial(0); break;
        case eMissionType::War:
            BeginWar(Mission(), m_crews, 1000);
            Mission().WarOpponent = std::make_shared<WarData::WarPlayer>();
            break;
        default: Mission().InitTrial(type);
        }
        m_sent.clear();
    }
    void End(eMissionState state) { Mission().MissionController::StageFinished(state, 2); } // not as the simulation has it

    Simulation m_simulation;
    const Crews m_crews;
    std::string m_sent; // requests
};

TEST_F(MissionKinds, TellTheServerHowTheyEnd)
{
    using enum eMissionType;
    const struct {
        eMissionType m_type;
        const char *m_lost, *m_left;
    } cases[] = {
        {Campaign, "completeLevel ", "quitMission "},
        {Quest, "finishQuestMission ", "quitMission "},
        {Raid, "finishRaid ", "finishRaid "},
        {Titan, "finishTitanBattle ", "quitTitan "},
        {War, "finishWarAttack ", "finishWarAttack "},
        {Race, "", ""},
        {TitanTest, "", ""},
    };
    for (const auto& one : cases) {
        Begin(one.m_type);
        EXPECT_EQ(Mission().GetMissionType(), one.m_type);
        End(eMissionState::Lost);
        EXPECT_EQ(m_sent, one.m_lost) << engine::EnumText(one.m_type);
        EXPECT_EQ(Mission().ShowFailedMissionTips, one.m_type == Campaign || one.m_type == Quest);
        Begin(one.m_type);
        EXPECT_FALSE(Mission().ShowFailedMissionTips) << "of the one before";
        Mission().QuitMission(true);
        EXPECT_EQ(m_sent, one.m_left) << engine::EnumText(one.m_type);
        EXPECT_EQ(Mission().GetState(), eMissionState::Lost);
    }
    Begin(War);
    Mission().QuitMission(false);
    EXPECT_EQ(m_sent, "") << "it came too late to count";
}

TEST_F(MissionKinds, KnowNothingOfTheMissionBefore)
{
    Begin(eMissionType::Campaign);
    EXPECT_EQ(Mission().GetMissionId(), "Docks_2");
    Begin(eMissionType::Titan);
    EXPECT_FALSE(Mission().CurrentMission) << "whose boss would be announced";
    EXPECT_NE(Mission().GetTitanId(), "(none)");
    Begin(eMissionType::Raid);
    EXPECT_EQ(Mission().GetTitanId(), "(none)");
}

// Whoever tries something out.
struct Trials : engine::Component, MissionTrial {
    int m_begun = 0, m_ended = 0, m_skipped = 0;
    void SetupMission(Mission& mission) override
    {
        ++m_begun;
        mission.m_stages = {{.m_locale = "Docks_Car_Day", .m_layout = "front_5"}};
    }
    void OnMissionFinished(int) override { ++m_ended; }
    void SkipLevel() override { ++m_skipped; }
    static const bool g_described;
};
const bool Trials::g_described = engine::Describe<Trials>("Trials");

TEST_F(MissionKinds, LetDevelopersTryThings)
{
    Trials& trials = m_simulation.m_battle.m_world.Create("Trials").Add<Trials>();
    m_simulation.m_battle.m_world.KeepThroughLoads(trials.Owner());
    MissionTrial::Provide(&trials);
    Begin(eMissionType::HeroTest);
    EXPECT_EQ(Mission().GetStageLayout(), "front_5");
    End(eMissionState::Lost);
    EXPECT_EQ(trials.m_ended, 1);
    Begin(eMissionType::MissionTest);
    Mission().QuitMission(true);
    EXPECT_EQ(Mission().GetState(), eMissionState::Active) << "with the next layout";
    EXPECT_EQ(trials.m_skipped, 1);
    EXPECT_EQ(trials.m_begun, 2);
    EXPECT_EQ(m_sent, "");
}

TEST_F(MissionKinds, ReportTheWholeBattle)
{
    const BattleReport report{.m_state = eMissionState::TimeUp, .m_waveIndex = 1, .m_enemyDamage = {30, 12}};
    const engine::Value titan = Shown<FinishTitanBattleLogic>("t", 5.0, 9.0, report).Body();
    EXPECT_EQ(titan["total_damage"], engine::Value(42));
    EXPECT_EQ(titan["state"].ToText(), "TimeUp");
    EXPECT_EQ(titan["titan_buff"], engine::Value(-1)) << "nobody keeps one up";
    using eResult = FinishRaidLogic::eResult;
    EXPECT_TRUE(Shown<FinishRaidLogic>(eResult::QUIT, report).Body().Contains("total_turns"));
    EXPECT_FALSE(Shown<FinishRaidLogic>(eResult::WON_EMPTY_TEAM, report).Body().Contains("total_turns")) << "nobody fought";
}
