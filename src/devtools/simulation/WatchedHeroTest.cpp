#include "devtools/simulation/WatchedHeroTest.h"
#include "app/GameManager.h"
#include "battle/rules/M3Autoplay.h"
#include "engine/core/Describe.h"
#include "mission/MissionController.h"
#include "ui/flow/FEFlowController.h"

using engine::NextFrame, engine::RealSeconds, engine::Task, engine::Until;

void WatchedHeroTest::Begin(std::unique_ptr<HeroTest> test, std::string folder)
{
    m_test = std::move(test);
    m_result.clear();
    Provide(this);
    StartTask(DoUpdate(std::move(folder)));
}

void WatchedHeroTest::OnMissionFinished(int)
{
    if (!m_test) return; // somebody else's battle
    m_test->Record(m_index, M3Game::Instance()->GetEnemies());
    m_isOver = true;
}

static bool IsLevelReady(bool (GameManager::*isThere)() const)
{
    const GameManager& manager = *GameManager::Instance();
    return (manager.*isThere)() && !manager.IsLoading();
}

Task WatchedHeroTest::DoUpdate(std::string folder)
{
    constexpr double PATIENCE = 0.5; // between two tries: the map may have something to tell first
    engine::Clock& clock = engine::World::Current().GetClock();
    const size_t count = m_test->Plan();
    for (m_index = 0; m_index < count; ++m_index) {
        m_isOver = false;
        MissionController::Instance()->InitTrial(eMissionType::HeroTest);
        while (!GameManager::Instance()->IsInMission()) {
            ZT::SendFlowEvent("ON_START_MISSION");
            co_await RealSeconds(PATIENCE);
        }
        co_await Until([] { return IsLevelReady(&GameManager::IsInMission) && M3Game::Instance(); });
        clock.SetTimeScale(double(m_timeScale));
        co_await Fight();
        clock.SetTimeScale(1);
        ZT::SendFlowEvent("ON_QUIT_CAMPAIGN");
        co_await Until([] { return IsLevelReady(&GameManager::IsInFrontend); });
    }
    m_result = m_test->Finish(folder);
    m_test.reset();
}

Task WatchedHeroTest::Fight()
{
    const auto isFree = [this] { return m_isOver || (M3Game::Instance()->IsReady() && M3Autoplay::CanMove()); };
    while (!m_isOver) {
        co_await Until(isFree);
        if (!m_isOver) HeroTest::FireSpecials();
        co_await Until(isFree);
        if (!m_isOver) HeroTest::HitEverybody(M3Game::Instance()->GetEnemies());
        co_await NextFrame();
    }
}

const bool WatchedHeroTest::g_described = engine::Describe<WatchedHeroTest>("WatchedHeroTest");
