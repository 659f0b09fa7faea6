#pragma once
// What the game begins with by itself, as soon as the player is at home. The command line fills it.
#include "devtools/simulation/TestTeams.h"

struct TestBoot {
    bool g_heroTest = false;      // a run of battles that tries heroes or titans
    std::string g_debugMissionId; // "hero_test" or "titan_test" for these, else a mission of the campaign
    int g_debugStage = 0;
    bool g_isRaid = false;                            // instead of the mission
    std::string g_raidScene;                          // none: one is drawn
    TestTeams::Team g_debugTeam, g_debugOpponentTeam; // without heroes: the player's own
};
