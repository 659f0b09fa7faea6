#include "engine/picture/UiShapes.h"
#include <algorithm>
#include <array>

namespace engine {

static constexpr float SMOOTH_EDGE = 1; // beyond a shape's measures, in canvas units

static constexpr Vector2 CORNERS[] = {{0, 0}, {0, 1}, {1, 1}, {1, 0}};

// The part of the box between two heights, from 0 to 1, with its colours there.
static void AddSlice(std::vector<UiVertex>& vertices, UiVertex vertex, const UiBox& box, Rect uv, float from, float to, Color bottom,
                     Color top, Vector2 margin, bool isLowest, bool isHighest)
{
    if (vertices.empty()) vertices.reserve(std::size(CORNERS)); // most have no more
    const Vector2 size = box.m_rect.Size();
    for (const Vector2 corner : CORNERS) {
        const float height = corner.y == 0 ? from : to;
        Vector2 beyond{corner.x == 0 ? -margin.x : margin.x, 0};
        if (corner.y == 0 && isLowest) beyond.y = -margin.y;
        if (corner.y == 1 && isHighest) beyond.y = margin.y;
        const Vector2 within{corner.x, height};
        vertex.m_place = (within - Vector2{0.5f, 0.5f}) * size + beyond;
        vertex.m_position = box.m_rect.Centre() + vertex.m_place;
        const Vector2 part{size.x > 0 ? beyond.x / size.x : 0, size.y > 0 ? beyond.y / size.y : 0};
        vertex.m_uv = uv.Min() + (within + part) * uv.Size();
        vertex.m_color = corner.y == 0 ? bottom : top;
        vertices.push_back(vertex);
    }
}

static UiVertex Measures(const UiBox& box, eUiShape shape)
{
    UiVertex vertex;
    vertex.m_shape = shape;
    vertex.m_halfSize = box.m_rect.Size() / 2;
    vertex.m_radius = std::min({box.m_radius, vertex.m_halfSize.x, vertex.m_halfSize.y});
    vertex.m_rim = box.m_rim;
    vertex.m_rimColor = box.m_rimColor;
    return vertex;
}

// What lies between four places, as seen from the box's centre.
static void AddPart(std::vector<UiVertex>& vertices, UiVertex vertex, const UiBox& box, Rect uv, const std::array<Vector2, 4>& places)
{
    const Vector2 size = box.m_rect.Size();
    for (const Vector2 place : places) {
        vertex.m_place = place;
        vertex.m_position = box.m_rect.Centre() + vertex.m_place;
        const Vector2 within = vertex.m_place / size + Vector2{0.5f, 0.5f};
        vertex.m_uv = uv.Min() + within * uv.Size();
        vertex.m_color = Lerp(box.m_bottom, box.m_top, std::clamp(within.y, 0.f, 1.f));
        vertices.push_back(vertex);
    }
}

// What has no size would still be seen as a dot or a hairline, because its edges are smoothed.
static bool IsEmpty(const UiBox& box) { return box.m_rect.width <= 0 || box.m_rect.height <= 0; }

// Edges take long to work out, so the middle of a large shape, where there are none, is a face of its own.
static void AddWhole(std::vector<UiVertex>& vertices, const UiVertex& vertex, const UiBox& box, Rect uv, float margin)
{
    constexpr float LARGE = 50000, WIDEST_PIXEL = 4; // in canvas units
    const float edge = std::max(vertex.m_radius, vertex.m_rim) + WIDEST_PIXEL;
    const Vector2 inner = vertex.m_halfSize - Vector2{edge, edge}, outer = vertex.m_halfSize + Vector2{margin, margin};
    const bool hasWideEdge = vertex.m_radius > 0 || vertex.m_rim > 0;
    if (!hasWideEdge || inner.x <= 0 || inner.y <= 0 || inner.x * inner.y * 4 < LARGE)
        return AddSlice(vertices, vertex, box, uv, 0, 1, box.m_bottom, box.m_top, {margin, margin}, true, true);
    UiVertex plain = vertex;
    plain.m_halfSize = {};
    plain.m_radius = plain.m_rim = 0;
    if (vertex.m_shape == eUiShape::Shadow) plain.m_shape = eUiShape::Box;
    vertices.reserve(vertices.size() + 5 * std::size(CORNERS));
    const auto cornersOf = [](Vector2 half) { return std::array{-half, Vector2{-half.x, half.y}, half, Vector2{half.x, -half.y}}; };
    const std::array within = cornersOf(inner), around = cornersOf(outer);
    if (box.m_bottom.a > 0 || box.m_top.a > 0) AddPart(vertices, plain, box, uv, within);
    for (size_t i = 0, next = 1; i < 4; ++i, next = (i + 1) % 4) // they meet at corners only, or a turned shape had gaps
        AddPart(vertices, vertex, box, uv, {around[i], around[next], within[next], within[i]});
}

void AddBox(std::vector<UiVertex>& vertices, const UiBox& box)
{
    if (!IsEmpty(box)) AddWhole(vertices, Measures(box, eUiShape::Box), box, {}, SMOOTH_EDGE);
}

void AddPicture(std::vector<UiVertex>& vertices, const UiBox& box, Rect uv)
{
    UiVertex vertex = Measures(box, eUiShape::Picture);
    const bool hasEdge = box.m_radius > 0 || box.m_rim > 0;
    if (!hasEdge) vertex.m_halfSize = {};
    AddWhole(vertices, vertex, box, uv, hasEdge ? SMOOTH_EDGE : 0);
}

void AddShadow(std::vector<UiVertex>& vertices, const UiBox& box, float blur)
{
    UiVertex vertex = Measures(box, eUiShape::Shadow);
    vertex.m_rim = std::max(blur, 0.01f);
    AddWhole(vertices, vertex, box, {}, blur + SMOOTH_EDGE);
}

void AddGradientBox(std::vector<UiVertex>& vertices, const UiBox& box, const Gradient& gradient)
{
    std::vector<float> heights{0, 1};
    for (const Gradient::Stop& stop : gradient.Stops())
        if (stop.m_time > 0 && stop.m_time < 1) heights.insert(heights.end() - 1, stop.m_time);
    const UiVertex vertex = Measures(box, eUiShape::Box);
    for (size_t i = 1; i < heights.size(); ++i)
        AddSlice(vertices, vertex, box, {}, heights[i - 1], heights[i], gradient.Evaluate(heights[i - 1]), gradient.Evaluate(heights[i]),
                 {SMOOTH_EDGE, SMOOTH_EDGE}, i == 1, i + 1 == heights.size());
}

void AddLine(std::vector<UiVertex>& vertices, Vector2 from, Vector2 to, float width, Color color)
{
    const Vector2 way = to - from;
    const float length = way.Length();
    const Vector2 along = length > 0 ? way / length : Vector2{1, 0}, across{-along.y, along.x};
    UiVertex vertex;
    vertex.m_halfSize = {length / 2 + width / 2, width / 2}; // round ends, so that the parts of a polyline join
    vertex.m_radius = width / 2;
    vertex.m_color = color;
    const Vector2 centre = (from + to) / 2, reach = vertex.m_halfSize + Vector2{SMOOTH_EDGE, SMOOTH_EDGE};
    for (const Vector2 corner : CORNERS) {
        vertex.m_place = (corner * 2 - Vector2{1, 1}) * reach;
        vertex.m_position = centre + along * vertex.m_place.x + across * vertex.m_place.y;
        vertices.push_back(vertex);
    }
}

}
