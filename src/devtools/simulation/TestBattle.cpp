#include "devtools/simulation/TestBattle.h"
#include "app/GameManager.h"
#include "devtools/panel/DebugGui.h"
#include "devtools/panel/DebugPanelView.h"
#include "devtools/simulation/Simulations.h"
#include "engine/core/Describe.h"
#include "engine/core/TextNumbers.h"
#include "engine/core/World.h"
#include "foundation/text/StringUtils.h"
#include "mission/MissionController.h"
#include "player/Lessons.h"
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
    ZT::SendFlowEvent("ON_LOAD_MISSION"); // from any screen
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
    mission.InitMission(boot.g_debugMissionId, 0);
    mission.SetStageIndex(boot.g_debugStage);
    mission.IntroCutscene.clear();
    M3PlayerTeam::Instance()->Init(HeroesOf(boot.g_debugTeam), {});
    Go();
}

static int ReadStage(const std::string& missionId, const std::string& wave)
{
    const MissionParams& params = *MissionParams::Instance();
    const std::string& structure = ChooseRow(params.m_missions, missionId).m_structure;
    const size_t waves = NeedRow(params.FindStructure(structure), structure).m_stages.size();
    const double number = wave.empty() ? 1 : engine::ParseDouble(wave).value_or(0);
    if (number < 1 || number > double(waves))
        throw std::invalid_argument(fmt::format("{} has no wave \"{}\". It has 1 to {}.", missionId, wave, waves));
    return int(number) - 1;
}
void TestBattle::PlayMission() const
{
    Play({.g_debugMissionId = m_testMission, .g_debugStage = ReadStage(m_testMission, m_testStage), .g_debugTeam = TeamAt(m_teamIndex)});
}
static void CheckPlace(const std::string& place)
{
    if (!place.empty()) ChooseRow(MissionParams::Instance()->m_locales, place);
}
void TestBattle::PlayRaid() const
{
    CheckPlace(m_raidScene);
    Play({.g_isRaid = true, .g_raidScene = m_raidScene, .g_debugTeam = TeamAt(m_teamIndex), .g_debugOpponentTeam = TeamAt(m_raidOpponent)});
}

// Without a name the usual one.
static TestTeams::Team FindTeam(const std::string& rarity, size_t usual)
{
    if (rarity.empty()) return TeamAt(usual);
    const auto found = engine::ParseEnum<eRarity>(rarity);
    if (!found)
        throw std::invalid_argument(fmt::format("There is no crew \"{}\". There are Common, Uncommon, Rare, Epic and Legendary.", rarity));
    return TeamAt(size_t(*found) + 1);
}

static TestBoot ReadBoot(std::vector<std::string> parts)
{
    parts.resize(4);
    TestBoot boot{.g_heroTest = parts[0] == "hero_test" || parts[0] == "titan_test", .g_debugMissionId = parts[0]};
    if (boot.g_heroTest) return boot;
    boot.g_isRaid = parts[0] == "raid";
    if (boot.g_isRaid)
        CheckPlace(boot.g_raidScene = parts[1]);
    else
        boot.g_debugStage = ReadStage(parts[0], parts[1]);
    boot.g_debugTeam = FindTeam(parts[2], 0);
    boot.g_debugOpponentTeam = FindTeam(parts[3], 1);
    return boot;
}

// As the simulations know it.
static std::vector<std::string> TrialOf(std::vector<std::string> parts)
{
    parts[0] = parts[0] == "hero_test" ? "heroes" : "titans";
    return parts;
}

void TestBattle::Check(const std::string& atStart, const engine::WorldOptions& game)
{
    engine::World tables({.content = game.content, .builtContent = game.builtContent});
    tables.Instantiate("GameParams");
    tables.Step(0);
    const std::vector<std::string> parts = ZT::StringUtils::Split(atStart, ':');
    if (ReadBoot(parts).g_heroTest) Simulations::Check(TrialOf(parts));
}

engine::Task TestBattle::PlayAtStart()
{
    co_await engine::Until([] { return Lessons::Current().HasLessons(); });
    Lessons::Provide({}); // newcomers fight before they are taught
    co_await engine::Until([] { return GameManager::Instance()->IsInFrontend() && !GameManager::Instance()->IsLoading(); });
    const std::vector<std::string> parts = ZT::StringUtils::Split(m_atStart, ':');
    const TestBoot boot = ReadBoot(parts);
    boot.g_heroTest ? Get<Simulations>()->Watch(TrialOf(parts)) : Play(boot);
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
