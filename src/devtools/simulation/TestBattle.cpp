#include "devtools/simulation/TestBattle.h"
#include "app/GameManager.h"
#include "app/GameRun.h"
#include "devtools/panel/DebugGui.h"
#include "devtools/panel/DebugPanelView.h"
#include "devtools/simulation/TestTeams.h"
#include "engine/core/Describe.h"
#include "engine/core/TextNumbers.h"
#include "foundation/text/StringUtils.h"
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

// In TestTeams; without a name the usual one.
static size_t FindTeam(const std::string& rarity, size_t usual)
{
    if (rarity.empty()) return usual;
    const auto found = engine::ParseEnum<eRarity>(rarity);
    if (!found) throw std::invalid_argument(fmt::format("There is no crew \"{}\".", rarity));
    return size_t(*found) + 1;
}

engine::Task TestBattle::PlayAtStart()
{
    std::vector<std::string> parts = ZT::StringUtils::Split(m_atStart, ':');
    parts.resize(4);
    co_await engine::Until(&GameRun::IsAtHome);
    m_teamIndex = FindTeam(parts[2], m_teamIndex);
    m_raidOpponent = FindTeam(parts[3], m_raidOpponent);
    if (parts[0] == "raid") {
        m_raidScene = parts[1];
        PlayRaid();
    } else {
        m_testMission = parts[0];
        if (!parts[1].empty()) m_testStage = parts[1];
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
