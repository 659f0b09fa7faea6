#pragma once
// Masks hide what lies below their object and reaches outside. RectMask cuts off by the rectangle; Mask by the shape of the graphic on its
// object, down to the transparent parts of a picture. Pointers miss what is outside the rectangle. The edge of a shape is hard: a picture
// with round corners looks better with the radius of its Image.
// A Mask that is a hole hides what lies within its shape instead, and catches no pointers for it. It holds no further masks.
#include "engine/core/Component.h"

namespace engine {

class RectMask : public Component {
public:
    void OnEnable() override;
    void OnDisable() override;

private:
    static const bool g_described;
};

class Mask : public Component {
public:
    bool ShowsGraphic() const { return m_showsGraphic; } // else its shape is only used for masking
    void SetShowsGraphic(bool shows);
    bool IsHole() const { return m_isHole; }
    void SetHole(bool isHole);

    void OnEnable() override;
    void OnDisable() override;

private:
    bool m_showsGraphic = true, m_isHole = false;
    static const bool g_described;
};

}
