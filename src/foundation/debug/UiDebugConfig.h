#pragma once
// What developers hide of the screens, for pictures and films.
#include "engine/core/WorldLocal.h"

struct UiDebugConfig {
    bool DisableHudPortraits = false, DisableGrid = false, DisableTopButtons = false, DisableFloatingUi = false,
         DisableEnemyPlinths = false;
    bool DisableHomeScreen = false;

    static UiDebugConfig& Instance() { return *g_instance; }

private:
    static inline const engine::WorldLocal<UiDebugConfig> g_instance;
};
