#include "engine/picture/gl/EdgeDistances.h"
#include "engine/core/Scratch.h"
#include "engine/core/Vectors.h"

namespace engine {

// From a texel's middle to a straight edge that leaves so much of it covered; below zero when the middle is covered. The normal's length is 1.
static float DistanceInTexel(float covered, Vector2 normal)
{
    const auto [less, more] = std::minmax(std::abs(normal.x), std::abs(normal.y));
    const float corner = less / more / 2; // covered when the edge leaves the first corner behind
    if (covered < corner) return (less + more) / 2 - std::sqrt(2 * less * more * covered);
    if (covered > 1 - corner) return std::sqrt(2 * less * more * (1 - covered)) - (less + more) / 2;
    return (0.5f - covered) * more;
}

// Each texel on the edge holds a short straight piece of it. The nearest piece counts.
std::vector<uint8_t> EdgeDistances(const Coverage& shape, int spread)
{
    const int width = shape.m_width + 2 * spread, height = shape.m_height + 2 * spread;
    const float reach = float(spread);
    Scratch<float> covered, squares;
    covered.assign(size_t(width) * size_t(height), 0);
    squares.assign(covered.size(), reach * reach);
    for (int y = 0; y < shape.m_height; ++y)
        for (int x = 0; x < shape.m_width; ++x)
            covered[size_t((y + spread) * width + x + spread)] = float(shape.m_texels[y * shape.m_pitch + x]) / 255;

    const auto addPiece = [&](int x, int y) {
        const float* at = &covered[size_t(y * width + x)];
        const float *below = at - width, *above = at + width;
        if (*at == 0 || (*at == 1 && at[-1] > 0 && at[1] > 0 && *below > 0 && *above > 0)) return;
        constexpr float STRAIGHT = std::numbers::sqrt2_v<float>; // neighbours count more than those at the corners
        const Vector2 rise(below[1] + above[1] - below[-1] - above[-1] + STRAIGHT * (at[1] - at[-1]),
                           above[-1] + above[1] - below[-1] - below[1] + STRAIGHT * (*above - *below));
        const Vector2 normal = rise.Length() > 1e-4f ? rise / rise.Length() : Vector2(1, 0);
        const float edge = DistanceInTexel(*at, normal);
        for (int dy = -spread; dy <= spread; ++dy)
            for (int dx = -spread; dx <= spread; ++dx) {
                const float across = float(dx) * normal.x + float(dy) * normal.y - edge;
                const float beyond = std::max(std::abs(float(dx) * normal.y - float(dy) * normal.x) - 0.5f, 0.f);
                float& square = squares[size_t((y + dy) * width + x + dx)];
                square = std::min(square, across * across + beyond * beyond);
            }
    };
    for (int y = spread; y < height - spread; ++y)
        for (int x = spread; x < width - spread; ++x) addPiece(x, y);

    std::vector<uint8_t> distances(covered.size());
    for (size_t i = 0; i < distances.size(); ++i) {
        const float distance = std::sqrt(squares[i]) * (covered[i] < 0.5f ? -1.f : 1.f);
        distances[i] = uint8_t(std::clamp(128.5f + distance * 128 / reach, 0.f, 255.f));
    }
    return distances;
}

}
