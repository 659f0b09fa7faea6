#pragma once
// What developers hide of the screens, for pictures and films. Only src/devtools sets it, so players see everything.
#include "engine/core/WorldLocal.h"

struct UiDebugConfig {
    bool DisableHudPortraits = false, DisableGrid = false, DisableTopButtons = false, DisableFloatingUi = false,
         DisableEnemyPlinths = false;
    bool DisableHomeScreen = false;

    static UiDebugConfig& Instance() { return *g_instance; }

private:
    static inline const engine::WorldLocal<UiDebugConfig> g_instance;
};
