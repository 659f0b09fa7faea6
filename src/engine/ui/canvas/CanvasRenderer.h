#pragma once
// The second of three colours that a graphic is multiplied by: between its own and the alpha of the groups around it. Every graphic is one.
#include "engine/core/Vectors.h"

namespace engine {

class CanvasRenderer {
public:
    Color Tint() const { return m_tint; }
    void SetTint(Color tint);
    float TintAlpha() const { return m_tint.a; }
    void SetTintAlpha(float alpha) { SetTint(m_tint.WithAlpha(alpha)); }

protected:
    virtual ~CanvasRenderer() = default;

private:
    Color m_tint = Color::White();
};

}
