#include "engine/picture/Outline.h"
#include <algorithm>
#include <numeric>
#include <optional>

namespace engine {

static constexpr float ROUND = 0.77f; // cosine of 40 degrees: corners that bend more are sharp

static float Turn(Vector2 a, Vector2 b, Vector2 c) { return (b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x); }

Outline::Outline(std::span<const float> numbers)
{
    for (size_t i = 0; i + 1 < numbers.size(); i += 2) m_corners.push_back({numbers[i], numbers[i + 1]});
    if (m_corners.size() < 3) m_corners.clear();
    float area = 0;
    for (size_t i = 0; i < m_corners.size(); ++i) area += Turn({}, m_corners[i], m_corners[(i + 1) % m_corners.size()]);
    if (area > 0) std::ranges::reverse(m_corners);
}

float Outline::Lowest() const { return m_corners.empty() ? 0 : std::ranges::min(m_corners, {}, &Vector2::y).y; }
float Outline::Highest() const { return m_corners.empty() ? 0 : std::ranges::max(m_corners, {}, &Vector2::y).y; }

Vector2 Outline::EdgeNormal(size_t corner) const
{
    const Vector2 way = m_corners[(corner + 1) % m_corners.size()] - m_corners[corner];
    const float length = way.Length();
    return length > 0 ? Vector2{-way.y, way.x} / length : Vector2();
}

static Vector2 Soften(Vector2 own, Vector2 other)
{
    const Vector2 sum = own + other;
    return Dot(own, other) > ROUND ? sum / sum.Length() : own;
}

Vector2 Outline::NormalBefore(size_t corner) const
{
    return Soften(EdgeNormal((corner + m_corners.size() - 1) % m_corners.size()), EdgeNormal(corner));
}

Vector2 Outline::NormalBehind(size_t corner) const
{
    return Soften(EdgeNormal(corner), EdgeNormal((corner + m_corners.size() - 1) % m_corners.size()));
}

std::vector<Vector2> Outline::Inside(float distance) const
{
    constexpr float LONGEST = 0.3f; // a needle's tip doesn't move back for ever
    std::vector<Vector2> inside = m_corners;
    for (size_t i = 0; i < m_corners.size(); ++i) {
        const Vector2 before = EdgeNormal((i + m_corners.size() - 1) % m_corners.size()), behind = EdgeNormal(i);
        inside[i] -= (before + behind) * (distance / std::max(1 + Dot(before, behind), LONGEST));
    }
    return inside;
}

using Triangle = std::array<size_t, 3>;

// Ears are cut off one after the other. When there is none the line crosses itself, and any corner will do.
static std::vector<Triangle> CutEars(const std::vector<Vector2>& corners)
{
    std::vector<Triangle> triangles;
    std::vector<size_t> left(corners.size());
    std::iota(left.begin(), left.end(), size_t(0));
    for (size_t i = 0, misses = 0; left.size() > 2; ++i) {
        const size_t count = left.size(), middle = i % count;
        const Triangle ear{left[(middle + count - 1) % count], left[middle], left[(middle + 1) % count]};
        const Vector2 a = corners[ear[0]], b = corners[ear[1]], c = corners[ear[2]];
        const auto isInside = [&](size_t corner) {
            const Vector2 p = corners[corner];
            return p != a && p != b && p != c && Turn(a, b, p) <= 0 && Turn(b, c, p) <= 0 && Turn(c, a, p) <= 0;
        };
        const bool isEar = Turn(a, b, c) < 0 && std::ranges::none_of(left, isInside);
        if (!isEar && misses++ < count) continue;
        triangles.push_back(ear);
        left.erase(left.begin() + ptrdiff_t(middle));
        misses = 0;
    }
    return triangles;
}

// Where the first triangle has the one corner that isn't the second's; none unless they share an edge.
static std::optional<size_t> FindTip(const Triangle& triangle, const Triangle& other)
{
    std::optional<size_t> tip;
    for (size_t i = 0; i < triangle.size(); ++i) {
        if (std::ranges::find(other, triangle[i]) != other.end()) continue;
        if (tip) return {};
        tip = i;
    }
    return tip;
}

std::vector<Outline::Quad> Outline::Fill(const std::vector<Vector2>& corners)
{
    std::vector<Triangle> triangles = CutEars(corners);
    std::vector<Quad> quads;
    while (!triangles.empty()) {
        const Triangle one = triangles.back();
        triangles.pop_back();
        const auto other = std::ranges::find_if(triangles, [&](const Triangle& next) { return FindTip(one, next).has_value(); });
        if (other == triangles.end()) {
            quads.push_back({corners[one[0]], corners[one[1]], corners[one[2]], corners[one[0]]});
            continue;
        }
        const size_t tip = *FindTip(one, *other), end = (*other)[*FindTip(*other, one)];
        quads.push_back({corners[one[(tip + 1) % 3]], corners[end], corners[one[(tip + 2) % 3]], corners[one[tip]]});
        triangles.erase(other);
    }
    return quads;
}

}
