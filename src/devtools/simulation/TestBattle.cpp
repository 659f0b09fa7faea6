#include "devtools/simulation/TestBattle.h"
#include "app/GameManager.h"
#include "app/GameRun.h"
#include "devtools/panel/DebugGui.h"
#include "devtools/panel/DebugPanelView.h"
#include "devtools/simulation/Simulations.h"
#include "engine/core/Describe.h"
#include "engine/core/TextNumbers.h"
#include "foundation/text/StringUtils.h"
#include "mission/MissionController.h"
#include "player/roster/RosterData.h"
#include "ui/flow/FEFlowController.h"

static constexpr const char* SECTION = "Test Battle";

void TestBattle::Start()
{
    DebugPanel::RegisterSection(SECTION, 20, {this, &TestBattle::OnRenderDebugGUI});
    if (!m_atStart.empty()) StartTask(PlayAtStart());
}
void TestBattle::OnDestroy() { DebugPanel::UnregisterSection(SECTION); }

static TestTeams::Team TeamAt(size_t index) { return index > 0 ? TestTeams::OfEachRarity().m_teams.at(index - 1) : TestTeams::Team(); }
static M3PlayerTeam::RosterHeroes HeroesOf(const TestTeams::Team& team)
{
    if (!team.m_heroes.empty()) return team.ToRoster();
    M3PlayerTeam::RosterHeroes heroes;
    for (const auto& hero : PlayerData::GetRoster()->GetAttackTeam(RosterData::eAttackTeam::DEFAULT)) heroes.push_back(hero);
    return heroes;
}

static void Go()
{
    DebugPanelView::Close();
    ZT::SendFlowEvent("ON_START_MISSION");
}

static void Play(const TestBoot& boot)
{
    MissionController& mission = *MissionController::Instance();
    if (boot.g_isRaid) {
        M3PlayerTeam::Instance()->Init(HeroesOf(boot.g_debugTeam), {});
        M3PlayerTeam::Instance()->InitEnemies(HeroesOf(boot.g_debugOpponentTeam), M3PlayerTeam::RosterCars{});
        mission.InitRaid(boot.g_raidScene);
        return Go();
    }
    if (!FindRow(MissionParams::Instance()->m_missions, &CampaignMissionDefinition::m_id, boot.g_debugMissionId))
        throw std::invalid_argument(fmt::format("There is no mission \"{}\".", boot.g_debugMissionId));
    mission.InitMission(boot.g_debugMissionId, 0);
    mission.SetStageIndex(std::clamp(boot.g_debugStage, 0, mission.GetStageCount() - 1));
    M3PlayerTeam::Instance()->Init(HeroesOf(boot.g_debugTeam), {});
    Go();
}

static int ReadStage(const std::string& wave) { return int(engine::ParseDouble(wave).value_or(1)) - 1; }
void TestBattle::PlayMission() const
{
    Play({.g_debugMissionId = m_testMission, .g_debugStage = ReadStage(m_testStage), .g_debugTeam = TeamAt(m_teamIndex)});
}
void TestBattle::PlayRaid() const
{
    Play({.g_isRaid = true, .g_raidScene = m_raidScene, .g_debugTeam = TeamAt(m_teamIndex), .g_debugOpponentTeam = TeamAt(m_raidOpponent)});
}

// Without a name the usual one.
static TestTeams::Team FindTeam(const std::string& rarity, size_t usual)
{
    if (rarity.empty()) return TeamAt(usual);
    const auto found = engine::ParseEnum<eRarity>(rarity);
    if (!found) throw std::invalid_argument(fmt::format("There is no crew \"{}\".", rarity));
    return TeamAt(size_t(*found) + 1);
}

engine::Task TestBattle::PlayAtStart()
{
    std::vector<std::string> parts = ZT::StringUtils::Split(m_atStart, ':');
    co_await engine::Until(&GameRun::IsAtHome); // the tables are there
    TestBoot boot{.g_heroTest = parts[0] == "hero_test" || parts[0] == "titan_test", .g_debugMissionId = parts[0]};
    if (boot.g_heroTest) {
        parts[0] = boot.g_debugMissionId == "hero_test" ? "heroes" : "titans";
        Get<Simulations>()->Watch(parts);
        co_return;
    }
    parts.resize(4);
    boot.g_isRaid = parts[0] == "raid";
    (boot.g_isRaid ? boot.g_raidScene : m_testStage) = parts[1];
    boot.g_debugStage = ReadStage(m_testStage);
    boot.g_debugTeam = FindTeam(parts[2], m_teamIndex);
    boot.g_debugOpponentTeam = FindTeam(parts[3], m_raidOpponent);
    Play(boot);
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
