#pragma once
// The panel's section "Test Battle": from the home screen or the map straight into a mission or a raid, with any lineup. The server counts only
// what the player has reached: after other missions the game is back at home.
#include "devtools/simulation/TestBoot.h"
#include "engine/core/Component.h"
#include <string>

namespace engine {
struct WorldOptions;
}

class TestBattle : public engine::Component {
public:
    std::string m_testMission = "Docks_1", m_testStage = "1"; // a mission of the campaign, and its wave
    size_t m_teamIndex = 0, m_raidOpponent = 1;               // in TestTeams; 0 is the player's own team
    std::string m_raidScene;                                  // none: one is drawn
    std::string m_atStart;                                    // what to play as soon as the player is at home, as DevTools::AddTo takes it

    static void Check(const std::string& atStart, const engine::WorldOptions& game); // tells which word is wrong, and which there are
    void PlayMission() const;
    void PlayRaid() const;
    void Start() override;
    void OnDestroy() override;

private:
    void OnRenderDebugGUI();
    engine::Task PlayAtStart();
    static const bool g_described;
};
