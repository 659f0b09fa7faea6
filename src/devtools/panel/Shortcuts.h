#pragma once
// The panel's section "Shortcuts": leads to plots of the base as lessons do, and splits the camera's view into strips.
#include "engine/core/Component.h"

class Shortcuts : public engine::Component {
public:
    void Start() override;
    void OnDestroy() override;

private:
    void OnRenderDebugGUI();
    static const bool g_described;
};
