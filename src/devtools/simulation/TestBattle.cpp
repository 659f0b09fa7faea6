#include "devtools/simulation/TestBattle.h"
#include "app/GameManager.h"
#include "app/GameRun.h"
#include "devtools/panel/DebugGui.h"
#include "devtools/panel/DebugPanelView.h"
#include "devtools/simulation/TestTeams.h"
#include "engine/core/Describe.h"
#include "engine/core/TextNumbers.h"
#include "mission/MissionController.h"
#include "player/PlayerData.h"
#include "player/roster/RosterData.h"
#include "ui/flow/FEFlowController.h"

static constexpr const char* SECTION = "Test Battle";

void TestBattle::Start()
{
    DebugPanel::RegisterSection(SECTION, 20, {this, &TestBattle::OnRenderDebugGUI});
    if (!m_atStart.empty()) StartTask(PlayAtStart());
}
void TestBattle::OnDestroy() { DebugPanel::UnregisterSection(SECTION); }

static M3PlayerTeam::RosterHeroes HeroesOf(size_t team)
{
    if (team > 0) return TestTeams::OfEachRarity().m_teams.at(team - 1).ToRoster();
    M3PlayerTeam::RosterHeroes heroes;
    for (const auto& hero : PlayerData::GetRoster()->GetAttackTeam(RosterData::eAttackTeam::DEFAULT)) heroes.push_back(hero);
    return heroes;
}

static void Go()
{
    DebugPanelView::Close();
    ZT::SendFlowEvent("ON_START_MISSION");
}

void TestBattle::PlayMission() const
{
    MissionController& mission = *MissionController::Instance();
    if (!FindRow(MissionParams::Instance()->m_missions, &CampaignMissionDefinition::m_id, m_testMission))
        throw std::invalid_argument(fmt::format("There is no mission \"{}\".", m_testMission));
    mission.InitMission(m_testMission, 0);
    const int stage = int(engine::ParseDouble(m_testStage).value_or(1));
    mission.SetStageIndex(std::clamp(stage, 1, mission.GetStageCount()) - 1);
    M3PlayerTeam::Instance()->Init(HeroesOf(m_teamIndex), {});
    Go();
}

void TestBattle::PlayRaid() const
{
    M3PlayerTeam::Instance()->Init(HeroesOf(m_teamIndex), {});
    M3PlayerTeam::Instance()->InitEnemies(HeroesOf(m_raidOpponent), M3PlayerTeam::RosterCars{});
    MissionController::Instance()->InitRaid(m_raidScene);
    Go();
}

engine::Task TestBattle::PlayAtStart()
{
    const size_t colon = m_atStart.find(':');
    const std::string name = m_atStart.substr(0, colon), rest = colon == std::string::npos ? "" : m_atStart.substr(colon + 1);
    co_await engine::Until(&GameRun::IsAtHome);
    if (name == "raid") {
        m_raidScene = rest;
        PlayRaid();
    } else {
        m_testMission = name;
        if (!rest.empty()) m_testStage = rest;
        PlayMission();
    }
}

void TestBattle::OnRenderDebugGUI()
{
    static const std::vector<std::string> TEAMS{"own", "Common", "Uncommon", "Rare", "Epic", "Legendary"};
    if (!GameManager::Instance() || !GameManager::Instance()->IsInFrontend()) return DebugGui::Label("Begins at home or on the map.");
    m_teamIndex = DebugGui::Choose("Crew", TEAMS, m_teamIndex);
    m_testMission = DebugGui::TextField("mission", m_testMission);
    m_testStage = DebugGui::TextField("wave", m_testStage);
    if (DebugGui::Button("Play the mission")) PlayMission();
    m_raidOpponent = DebugGui::Choose("Rivals", TEAMS, m_raidOpponent);
    m_raidScene = DebugGui::TextField("place of the raid", m_raidScene);
    if (DebugGui::Button("Play a raid")) PlayRaid();
}

const bool TestBattle::g_described = engine::Describe<TestBattle>("TestBattle");
