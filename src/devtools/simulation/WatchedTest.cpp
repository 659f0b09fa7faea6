#include "devtools/simulation/WatchedTest.h"
#include "app/GameManager.h"
#include "battle/rules/M3Game.h"
#include "engine/core/World.h"
#include "ui/flow/FEFlowController.h"

using engine::Task, engine::Until, engine::World;

void WatchedTest::Begin(std::string folder)
{
    const size_t count = Plan();
    m_isRunning = true;
    m_forceFinish = false;
    m_result.clear();
    Provide(this);
    StartTask(DoUpdate(count, std::move(folder)));
}

void WatchedTest::OnMissionFinished(int totalDamage)
{
    if (!m_isRunning) return; // somebody else's battle
    Record(totalDamage);
    m_isOver = true;
}

// The slow motion of a special ends with the usual speed, again and again.
void WatchedTest::Update()
{
    engine::Clock& clock = World::Current().GetClock();
    if (m_isFighting && clock.TimeScale() == 1) clock.SetTimeScale(double(m_timeScale));
}

bool WatchedTest::IsOver() const { return m_isOver || !GameManager::Instance()->IsInMission(); }

static bool IsLevelReady(bool (GameManager::*isThere)() const)
{
    const GameManager& manager = *GameManager::Instance();
    return (manager.*isThere)() && !manager.IsLoading();
}

Task WatchedTest::DoUpdate(size_t count, std::string folder)
{
    engine::Clock& clock = World::Current().GetClock();
    for (m_index = 0; m_index < count && !(m_forceFinish && MayFinishBefore(m_index)); ++m_index) {
        m_isOver = false;
        World::Current().GetRandom().Seed(0);
        InitMission();
        ZT::SendFlowEvent("ON_LOAD_MISSION"); // from any screen
        co_await Until([] { return IsLevelReady(&GameManager::IsInMission) && M3Game::Instance(); });
        m_isFighting = true;
        co_await Fight();
        m_isFighting = false;
        clock.SetTimeScale(1);
        if (GameManager::Instance()->IsInMission()) ZT::SendFlowEvent(m_wayBack);
        co_await Until([] { return IsLevelReady(&GameManager::IsInFrontend); });
    }
    m_result = Finish(folder);
    m_isRunning = false;
}
