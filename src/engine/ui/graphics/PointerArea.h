#pragma once
// Catches pointers in its rectangle and draws nothing.
#include "engine/ui/canvas/Graphic.h"

namespace engine {

class PointerArea : public Graphic {
public:
    bool Draws() const override { return false; }

protected:
    void Populate(UiMesh&) override {}

private:
    static const bool g_described;
};

}
