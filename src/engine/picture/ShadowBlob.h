#pragma once
// The soft dark spot on the road below a thing, <Shadow size="2 4"/>, or the light that it throws there.
#include "engine/picture/Renderer.h"

namespace engine {

class ShadowBlob : public Renderer {
public:
    Bounds WorldBounds() const override;
    bool IsSeeThrough() const override { return true; }
    int SortingOrder() const override { return BELOW_ALL; }
    void Draw(CameraView& view) override;

private:
    static constexpr int BELOW_ALL = -1000;
    Vector2 m_size{1, 1}; // along x and z
    float m_ground = 0;   // the road's height in the world
    float m_reach = 3;    // how far above the road the thing still casts it
    Color m_color{0, 0, 0, 0.6f};
    bool m_isLight = false;
    static const bool g_described;
};

}
