#pragma once
// Turns a shape, given as how much of each texel it covers, into the distances to its edge, from which a shader draws it sharp at any size.
#include <cstdint>
#include <vector>

namespace engine {

struct Coverage {
    const uint8_t* m_texels;
    int m_width, m_height, m_pitch;
};

// With a margin of that many texels around, which is also how far distances reach: 128 lies on the edge, more is inside.
std::vector<uint8_t> EdgeDistances(const Coverage& shape, int spread);

}
