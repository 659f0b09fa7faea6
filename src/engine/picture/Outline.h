#pragma once
// A closed line in a plane that doesn't cross itself: the side view of a prism.
#include "engine/core/Vectors.h"
#include <array>
#include <span>
#include <vector>

namespace engine {

class Outline {
public:
    explicit Outline(std::span<const float> numbers); // two for each corner, in either direction; fewer than three corners are none
    const std::vector<Vector2>& Corners() const { return m_corners; }
    float Lowest() const;
    float Highest() const;

    // Outwards, of the line before and behind a corner. Where it bends only a little both are the same, and the corner looks round.
    Vector2 NormalBefore(size_t corner) const;
    Vector2 NormalBehind(size_t corner) const;
    std::vector<Vector2> Inside(float distance) const; // the corners of a line that runs inside this one

    using Quad = std::array<Vector2, 4>; // two triangles that meet between the first and the third corner
    static std::vector<Quad> Fill(const std::vector<Vector2>& corners);

private:
    Vector2 EdgeNormal(size_t corner) const; // of the edge that begins there
    std::vector<Vector2> m_corners;          // clockwise
};

}
