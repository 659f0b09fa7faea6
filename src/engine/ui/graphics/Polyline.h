#pragma once
// A line through a list of points, counted from the pivot. A texture of its material runs along it from end to end.
#include "engine/ui/canvas/Graphic.h"
#include <span>

namespace engine {

class Polyline : public Graphic {
public:
    const std::vector<Vector2>& Points() const { return m_points; }
    void SetPoints(std::span<const Vector2> points);
    float Width() const { return m_width; }
    void SetWidth(float width);

protected:
    void Populate(UiMesh& mesh) override;

private:
    void PopulateWithTexture(UiMesh& mesh) const;
    std::vector<Vector2> m_points;
    float m_width = 4;
    static const bool g_described;
};

}
