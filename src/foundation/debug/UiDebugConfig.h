#pragma once
// What developers hide of the screens, for pictures and films. Players see everything.
#include "engine/core/WorldLocal.h"

struct UiDebugConfig {
    bool DisableHudPortraits = false, DisableGrid = false, DisableTopButtons = false, DisableFloatingUi = false,
         DisableEnemyPlinths = false;
    bool DisableHomeScreen = false;

#ifdef WITH_DEVTOOLS
    static UiDebugConfig& Instance() { return *g_instance; }

private:
    static inline const engine::WorldLocal<UiDebugConfig> g_instance;
#else
    static constexpr UiDebugConfig Instance() { return {}; }
#endif
};
