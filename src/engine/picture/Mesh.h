#pragma once
// A solid thing of flat faces with colours, put together from simple shapes.
#include "engine/core/Enum.h"
#include "engine/picture/Color32.h"
#include <span>
#include <vector>

namespace engine {

enum class eMeshShape : uint8_t { Box, Wedge, Cylinder, Wheel, Plane, Prism };
ENUM_NAMES(eMeshShape, Box, Wedge, Cylinder, Wheel, Plane, Prism);

// One simple shape. All are centred on their place, with their size along x, y and z.
struct MeshPart {
    eMeshShape m_shape = eMeshShape::Box;
    Vector3 m_size{1, 1, 1}, m_at, m_turn;
    Vector2 m_top{1, 1};          // of boxes and cylinders: the upper face's size against the lower one's
    float m_lean = 0;             // of boxes: how far the upper face lies towards z
    int m_sides = 16;             // of cylinders and wheels
    std::vector<float> m_outline; // of prisms: z and y of each corner, in order; the size's x is the thickness
    Color m_color = Color::White(), m_hub = Color32(0x8A, 0x95, 0xAD); // the hub is a wheel's
    Color m_glow = Color::Clear();                                     // shines by itself
    bool m_isPaint = true;                                             // takes the colour of the material as well
};

struct MeshVertex {
    Vector3 m_position, m_normal;
    Vector2 m_uv;
    Color32 m_color, m_glow{0, 0, 0, 0};
    bool m_isPaint = true;
};

class Mesh {
public:
    void Add(const MeshPart& part);
    void AddFace(std::span<const MeshVertex, 4> corners) { m_vertices.insert(m_vertices.end(), corners.begin(), corners.end()); }
    const std::vector<MeshVertex>& Vertices() const { return m_vertices; } // four for each face, in order around it
    const Bounds& GetBounds() const { return m_bounds; }

private:
    std::vector<MeshVertex> m_vertices;
    Bounds m_bounds;
};

}
