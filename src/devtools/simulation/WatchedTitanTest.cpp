#include "devtools/simulation/WatchedTitanTest.h"
#include "battle/rules/GameplayTracker.h"
#include "battle/rules/M3Autoplay.h"
#include "battle/rules/M3Game.h"
#include "engine/core/Describe.h"
#include "mission/MissionController.h"
#include "server/GenericServerTransactionLogic.h"

using engine::Task, engine::Until;

void WatchedTitanTest::Begin(std::unique_ptr<TitanTest> test, std::string folder)
{
    m_test = std::move(test);
    m_titans = MissionParams::Instance()->m_titanDefinitions;
    WatchedTest::Begin(std::move(folder));
}

void WatchedTitanTest::InitMission() { m_test->SetupMission(*MissionController::Instance(), Index()); }
void WatchedTitanTest::Record(int totalDamage)
{
    m_test->Record(Index(), totalDamage);
    GameplayTracker::Instance()->Reset();
}

Task WatchedTitanTest::Fight()
{
    co_await Until([this] { return IsOver() || (M3Game::Instance()->IsReady() && M3Autoplay::Instance() && M3Autoplay::CanMove()); });
    if (IsOver()) co_return;
    if (!M3Autoplay::Instance()->IsActive()) M3Autoplay::Instance()->Toggle();
    if (!m_test->m_testBalance) m_test->FillMana();
    co_await Until([this] { return IsOver() || (m_test->HasSeenEnough() && M3Autoplay::CanMove()); });
    if (!IsOver()) MissionController::Instance()->StageFinished(eMissionState::TimeUp, 0);
}

std::string WatchedTitanTest::Finish(const std::string& folder)
{
    MissionParams::Instance()->m_titanDefinitions = m_titans;
    std::make_shared<GenericServerTransactionLogic>("getPlayerClanData")->Submit(); // the clan's own titan comes back
    return m_test->Finish(folder);
}

const bool WatchedTitanTest::g_described = engine::Describe<WatchedTitanTest>("WatchedTitanTest");
