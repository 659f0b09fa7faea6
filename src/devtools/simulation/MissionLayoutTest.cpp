#include "devtools/simulation/MissionLayoutTest.h"
#include "battle/actors/M3PlayerTeam.h"
#include "battle/rules/M3Autoplay.h"
#include "battle/rules/M3Game.h"
#include "devtools/simulation/TestTeams.h"
#include "engine/core/Describe.h"
#include "engine/picture/Picture.h"
#include "engine/storage/Files.h"
#include "gamedata/missions/MissionParams.h"
#include "mission/MissionController.h"

using engine::Task, engine::Until;

void MissionLayoutTest::Begin() { WatchedTest::Begin(m_folder); }

// Which layouts there are

static void AddMission(const MissionDefinition& mission, std::map<std::string, MissionLayoutTest::TestLevel>& levels)
{
    const auto structure = MissionParams::Instance()->FindStructure(mission.m_structure);
    if (!structure) return; // its stages stand in the table
    for (const StageStructure& stage : structure->m_stages) {
        MissionLayoutTest::TestLevel& level = levels[stage.m_locale];
        level.m_layouts.insert(stage.m_layouts.begin(), stage.m_layouts.end());
        level.m_enemies.insert(mission.m_enemies.begin(), mission.m_enemies.end());
        for (const MissionEnemy& boss : mission.m_bosses) level.m_bosses.insert(boss.m_id);
    }
}

void MissionLayoutTest::FindLevels()
{
    const MissionParams& params = *MissionParams::Instance();
    m_levels.clear();
    for (const auto& mission : params.m_missions) AddMission(*mission, m_levels);
    for (const auto& mission : params.m_sideMissions) AddMission(*mission, m_levels);
    for (const auto& mission : params.m_questMissions) AddMission(*mission, m_levels);
    for (const auto& locale : params.m_locales) {
        const DefaultSetup& setup = locale->m_isOnFoot ? m_onFootSetup : m_carSetup;
        if (!m_levels.contains(locale->m_id) && !m_addUnusedLayouts) continue;
        TestLevel& level = m_levels[locale->m_id];
        level.m_fiveLayout = setup.m_fiveLayout;
        if (m_addUnusedLayouts) level.m_layouts.insert(level.m_fiveLayout);
        if (level.m_enemies.empty()) level.m_enemies = {setup.m_enemies.begin(), setup.m_enemies.end()};
        if (level.m_bosses.empty()) level.m_bosses = {setup.m_bosses.begin(), setup.m_bosses.end()};
    }
}

size_t MissionLayoutTest::Plan()
{
    FindLevels();
    m_shown.clear();
    for (const auto& [name, level] : m_levels) {
        if (!m_includeOnlyScenes.empty() && std::ranges::find(m_includeOnlyScenes, name) == m_includeOnlyScenes.end()) continue;
        for (const std::string& layout : level.m_layouts) m_shown.emplace_back(name, layout);
    }
    return m_shown.size();
}

// One of them

void MissionLayoutTest::InitMission()
{
    m_skipLevel = false;
    M3PlayerTeam::Instance()->Init(TestTeams::OfEachRarity().m_teams.front().ToRoster(), {});
    MissionController::Instance()->InitTrial(eMissionType::MissionTest);
}

// A boss comes first, and everybody else who may stand there after him.
void MissionLayoutTest::SetupMission(Mission& mission)
{
    constexpr int STRENGTH = 100, HEALTH = 1000;
    const auto& [place, layout] = m_shown[Index()];
    const TestLevel& level = m_levels.at(place);
    std::vector<std::string> who{*level.m_bosses.begin()};
    who.insert(who.end(), level.m_enemies.begin(), level.m_enemies.end());
    MissionStage stage{.m_locale = place, .m_layout = layout};
    for (size_t i = 0; i < size_t(MissionParams::GetNumEnemiesFromLayoutPrefix(layout)); ++i)
        stage.m_enemies.push_back({who[i % who.size()], STRENGTH, STRENGTH, HEALTH});
    mission.m_stages = {stage};
}

Task MissionLayoutTest::Fight()
{
    const auto& clock = engine::World::Current().GetClock();
    co_await Until([this] { return m_skipLevel || (M3Game::Instance()->IsReady() && M3Autoplay::CanMove()); });
    const double end = clock.Time() + double(m_timeInEachLayout);
    co_await Until([&] { return m_skipLevel || clock.Time() >= end; });
    if (m_skipLevel || !m_takeScreenshots) co_return;
    engine::MakeFolder(m_folder);
    engine::Picture::Instance().Capture().Save(fmt::format("{}/{}_{}.png", m_folder, m_shown[Index()].first, m_shown[Index()].second));
}

const bool MissionLayoutTest::g_described = engine::Describe<MissionLayoutTest>("MissionLayoutTest");
