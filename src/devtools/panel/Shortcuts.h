#pragma once
// The panel's section "Shortcuts": points at things in the base and on the board as lessons do, and shows how the picture is split.
#include "engine/core/Component.h"

class Shortcuts : public engine::Component {
public:
    void Start() override;
    void OnDestroy() override;

private:
    void OnRenderDebugGUI();
    static const bool g_described;
};
