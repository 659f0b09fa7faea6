#pragma once
// What developers hide of a battle's screen, for pictures and films.
#include "engine/core/WorldLocal.h"

struct UiDebugConfig {
    bool DisableHudPortraits = false, DisableGrid = false, DisableTopButtons = false, DisableFloatingUi = false;

    static UiDebugConfig& Instance() { return *g_instance; }

private:
    static inline const engine::WorldLocal<UiDebugConfig> g_instance;
};
