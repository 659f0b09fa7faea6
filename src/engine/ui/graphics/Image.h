#pragma once
// Shows a sprite, or a plain area in its colour when it has none. Corners can be round; a filled image shows only a part of itself, as bars
// do.
#include "engine/picture/Sprite.h"
#include "engine/ui/canvas/Graphic.h"
#include "engine/ui/layout/Layout.h"

namespace engine {

enum class eImageType : uint8_t { Simple, Sliced, Filled }; // sliced: the sprite's borders keep their size
ENUM_NAMES(eImageType, Simple, Sliced, Filled);
enum class eFillFrom : uint8_t { Left, Right, Bottom, Top };
ENUM_NAMES(eFillFrom, Left, Right, Bottom, Top);

class Image : public Graphic, public ILayoutElement {
public:
    const std::shared_ptr<Sprite>& GetSprite() const { return m_sprite; }
    void SetSprite(std::shared_ptr<Sprite> sprite);
    eImageType GetImageType() const { return m_type; }
    void SetImageType(eImageType type);
    float FillAmount() const { return m_fill; }
    void SetFillAmount(float amount); // 0 to 1
    bool KeepsAspect() const { return m_keepsAspect; }
    void SetKeepsAspect(bool keeps);
    float BorderScale() const { return m_borderScale; } // of a sliced sprite: units for each of its pixels
    void SetBorderScale(float scale);
    void SetNativeSize(); // one unit for each pixel of the sprite

    LayoutSizes Sizes(eAxis axis) const override;

protected:
    void Populate(UiMesh& mesh) override;

private:
    void AddSliced(UiMesh& mesh, const Rect& area) const;
    Rect Filled(const Rect& whole) const;
    std::shared_ptr<Sprite> m_sprite;
    eImageType m_type = eImageType::Simple;
    eFillFrom m_fillFrom = eFillFrom::Left;
    float m_fill = 1, m_radius = 0, m_borderScale = 1;
    bool m_keepsAspect = false;
    static const bool g_described;
};

// The largest area of that shape in the middle of another.
Rect FitInside(const Rect& area, Vector2 shape);

}
