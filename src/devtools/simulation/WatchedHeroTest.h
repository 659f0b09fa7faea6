#pragma once
// Plays a HeroTest in the game itself, in fast motion: to see what heroes do there. It starts from the home screen or the map.
#include "devtools/simulation/HeroTest.h"
#include "engine/core/Component.h"
#include "mission/MissionTools.h"
#include <memory>

class WatchedHeroTest : public engine::Component, public MissionTrial {
public:
    float m_timeScale = 100;
    void Begin(std::unique_ptr<HeroTest> test, std::string folder);
    bool IsRunning() const { return bool(m_test); }
    const std::string& Result() const { return m_result; } // where its tables are

    void SetupMission(Mission& mission) override { m_test->SetupMission(mission, m_index); }
    void OnMissionFinished(int totalDamage) override;

private:
    engine::Task DoUpdate(std::string folder);
    engine::Task Fight();
    std::unique_ptr<HeroTest> m_test;
    size_t m_index = 0;
    bool m_isOver = false;
    std::string m_result;
    static const bool g_described;
};
