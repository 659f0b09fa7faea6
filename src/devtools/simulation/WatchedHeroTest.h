#pragma once
// Plays a HeroTest in the game itself, in fast motion: to see what heroes do there.
#include "devtools/simulation/HeroTest.h"
#include "devtools/simulation/WatchedTest.h"
#include <memory>

class WatchedHeroTest : public WatchedTest {
public:
    WatchedHeroTest() { m_timeScale = 100; }
    void Begin(std::unique_ptr<HeroTest> test, std::string folder);
    void SetupMission(Mission& mission) override { m_test->SetupMission(mission, Index()); }

private:
    size_t Plan() override { return m_test->Plan(); }
    bool MayFinishBefore(size_t index) const override { return m_test->IsNextHero(index); }
    void InitMission() override;
    engine::Task Fight() override;
    void Record(int totalDamage) override;
    std::string Finish(const std::string& folder) override { return m_test->Finish(folder); }

    std::unique_ptr<HeroTest> m_test;
    static const bool g_described;
};
