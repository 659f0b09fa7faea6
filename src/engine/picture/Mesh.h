#pragma once
// A solid thing of flat faces with colours, put together from simple shapes.
#include "engine/core/Enum.h"
#include "engine/picture/Color32.h"
#include <memory>
#include <span>
#include <vector>

namespace engine {

// Planes lie and are seen from above, panes stand and are seen from the side to which z points. A halo is a soft round light that lies, and
// adds to what is behind it.
enum class eMeshShape : uint8_t { Box, Wedge, Cylinder, Wheel, Plane, Pane, Prism, Ball, Halo };
ENUM_NAMES(eMeshShape, Box, Wedge, Cylinder, Wheel, Plane, Pane, Prism, Ball, Halo);

// How many stand in a row along x, y and z.
struct MeshCount : Vector3 {
    static constexpr float MOST = 10'000; // all together
    MeshCount(float x = 1, float y = 1, float z = 1) : Vector3(x, y, z) {}
};
bool ReadText(std::string_view text, MeshCount& count);
template <> inline constexpr const char* TEXT_FORM<MeshCount> = "one or three numbers, together no more than 10000 pieces";

// One simple shape, or many of it in rows. All are centred on their place, with their size along x, y and z.
struct MeshPart {
    eMeshShape m_shape = eMeshShape::Box;
    Vector3 m_size{1, 1, 1}, m_at, m_turn;
    Vector2 m_top{1, 1};          // the upper end's size against the lower one's; of prisms only the thickness
    float m_lean = 0;             // of boxes: how far the upper face lies towards z
    int m_sides = 16;             // of cylinders, wheels and balls
    std::vector<float> m_outline; // of prisms: z and y of each corner, in order; the size's x is the thickness
    float m_bevel = 0;            // of prisms: how far the edges around both sides are rounded
    Color m_color = Color::White(), m_hub = Color32(0x8A, 0x95, 0xAD); // the hub is a wheel's
    Color m_topColor{0, 0, 0, -1};                                     // into which the colour changes upwards; below zero: the same
    Color m_glow = Color::Clear();                                     // shines by itself
    float m_shine = 0;                                                 // mirrors the city, as glass and chrome do, whatever the material
    MeshCount m_count;
    Vector3 m_step;         // how far apart those of a row are
    float m_chance = 1;     // the share of them that is there
    int m_seed = 0;         // of which those are
    bool m_isPaint = true;  // takes the colour of the material as well
    bool m_isFogged = true; // else as clear far away as near
};

struct MeshVertex {
    Vector3 m_position, m_normal;
    Vector2 m_uv;
    Color32 m_color, m_glow{0, 0, 0, 0};
    float m_shine = 0;
    bool m_isPaint = true, m_isHalo = false, m_isFogged = true;
};

// Faces are seen from the side on which their corners go clockwise: after a mirrored placement they have to go the other way round.
template <class Vertex> void TurnFaces(std::span<Vertex> vertices)
{
    for (size_t face = 0; face < vertices.size(); face += 4) std::swap(vertices[face + 1], vertices[face + 3]);
}

class GpuMesh;

class Mesh {
public:
    void Add(const MeshPart& part);
    void Add(const Mesh& other, const Matrix4& place);
    const std::vector<MeshVertex>& Vertices() const { return m_vertices; } // four for each face, in order around it
    const std::vector<MeshVertex>& Halos() const { return m_halos; }
    const Bounds& GetBounds() const { return m_bounds; }

private:
    friend class GpuMesh;
    void Measure(std::span<const MeshVertex> added);
    std::vector<MeshVertex> m_vertices, m_halos;
    Bounds m_bounds;
    mutable std::shared_ptr<GpuMesh> m_gpu;
};

}
