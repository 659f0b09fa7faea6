#pragma once
// Plays a TitanTest in the game itself, faster than usual: to see how lineups fare against titans. The clan's own titan feels nothing of it.
#include "devtools/simulation/TitanTest.h"
#include "devtools/simulation/WatchedTest.h"
#include "gamedata/missions/MissionParams.h"
#include <memory>

class WatchedTitanTest : public WatchedTest {
public:
    WatchedTitanTest()
    {
        m_timeScale = 5;
        m_wayBack = "ON_RETURN_TO_FRONTEND"; // its results are on the way
    }
    void Begin(std::unique_ptr<TitanTest> test, std::string folder);

private:
    size_t Plan() override { return m_test->Plan(); }
    void InitMission() override;
    engine::Task Fight() override;
    void Record(int totalDamage) override;
    std::string Finish(const std::string& folder) override;

    std::unique_ptr<TitanTest> m_test;
    Rows<TitanDefinition> m_titans; // as they were before
    static const bool g_described;
};
