#pragma once
// The air of a scene: the colours of the sky from the horizon up, the light that comes from everywhere, and fog.
#include "engine/core/Component.h"
#include "engine/core/Curve.h"

namespace engine {

class Sky : public Component {
public:
    static const Sky& Current(); // the one enabled last; a plain night without any
    void OnEnable() override;
    void OnDisable() override;

    Gradient m_colors{{{0, Color{0.76f, 0.34f, 0.48f}}, {0.35f, Color{0.23f, 0.16f, 0.37f}}, {1, Color{0.08f, 0.11f, 0.2f}}}};
    float m_height = 45; // degrees above the horizon at which the last colour is reached
    Color m_lightFromAbove{0.62f, 0.62f, 0.78f}, m_lightFromBelow{0.34f, 0.28f, 0.42f};
    Color m_fog{0.23f, 0.16f, 0.37f};
    float m_fogStart = 60, m_fogEnd = 400;

private:
    static const bool g_described;
};

}
