#pragma once
// The panel's section "Tile Frequency": how often each colour falls. What is written there holds for all missions until it is cleared.
#include "engine/core/Component.h"

class TileFrequency : public engine::Component {
public:
    void Start() override;
    void OnDestroy() override;

private:
    void OnRenderDebugGUI();
    static const bool g_described;
};
