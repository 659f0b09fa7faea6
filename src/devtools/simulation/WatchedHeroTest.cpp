#include "devtools/simulation/WatchedHeroTest.h"
#include "battle/rules/M3Autoplay.h"
#include "engine/core/Describe.h"
#include "mission/MissionController.h"

using engine::NextFrame, engine::Task, engine::Until;

void WatchedHeroTest::Begin(std::unique_ptr<HeroTest> test, std::string folder)
{
    m_test = std::move(test);
    WatchedTest::Begin(std::move(folder));
}

void WatchedHeroTest::InitMission() { MissionController::Instance()->InitTrial(eMissionType::HeroTest); }
void WatchedHeroTest::Record(int) { m_test->Record(Index(), M3Game::Instance()->GetEnemies()); }

Task WatchedHeroTest::Fight()
{
    const auto isFree = [this] { return IsOver() || (M3Game::Instance()->IsReady() && M3Autoplay::CanMove()); };
    while (!IsOver()) {
        co_await Until(isFree);
        if (!IsOver()) HeroTest::FireSpecials();
        co_await Until(isFree);
        if (!IsOver()) HeroTest::HitEverybody(M3Game::Instance()->GetEnemies());
        co_await NextFrame();
    }
}

const bool WatchedHeroTest::g_described = engine::Describe<WatchedHeroTest>("WatchedHeroTest");
