#pragma once
// Shows every layout in which enemies stand, in each place where missions have it, and takes a picture of each: to see who stands in a wall.
// Who quits the battle sees the next one at once.
#include "devtools/simulation/WatchedTest.h"
#include <map>
#include <set>
#include <vector>

class MissionLayoutTest : public WatchedTest {
public:
    struct DefaultSetup { // of places that no mission uses
        std::string m_fiveLayout;
        std::vector<std::string> m_enemies{"DocksMob1_R", "DocksMob2_G", "DocksMob1_B"}, m_bosses{"DocksBoss1_R"};
    };
    struct TestLevel {
        std::set<std::string> m_layouts, m_enemies, m_bosses;
        std::string m_fiveLayout;
    };
    std::string m_folder;                         // of the pictures
    std::vector<std::string> m_includeOnlyScenes; // none: all places
    bool m_takeScreenshots = true, m_addUnusedLayouts = false;
    float m_timeInEachLayout = 1.5f;
    DefaultSetup m_onFootSetup{"EnemyGroup_E_d_5"}, m_carSetup{"front_5"};
    std::map<std::string, TestLevel> m_levels; // by the place's name

    void Begin();
    void SetupMission(Mission& mission) override;
    void SkipLevel() override { m_skipLevel = true; }

private:
    void FindLevels();
    size_t Plan() override;
    void InitMission() override;
    engine::Task Fight() override;
    std::string Finish(const std::string&) override { return m_folder; }

    std::vector<std::pair<std::string, std::string>> m_shown; // place and layout
    bool m_skipLevel = false;
    static const bool g_described;
};
