#include "engine/picture/Mesh.h"
#include <gtest/gtest.h>

namespace engine {

// Faces that all look outwards and leave no gap hold exactly the shape's volume, wherever it is measured from.
TEST(Mesh, ShapesAreClosed)
{
    const std::vector<float> arch{0, 0, 1, 0, 1, 1, 2, 1, 2, 0, 3, 0, 3, 2, 0, 2};
    const struct {
        const char* m_name;
        MeshPart m_part;
        float m_volume;
    } cases[] = {
        {"box", {.m_shape = eMeshShape::Box, .m_size = {1, 2, 3}, .m_at = {5, 0, 0}, .m_turn = {10, 20, 30}}, 6},
        {"narrow above", {.m_shape = eMeshShape::Box, .m_size = {2, 3, 2}, .m_top = {0.5f, 0.5f}, .m_lean = 1}, 7},
        {"wedge", {.m_shape = eMeshShape::Wedge, .m_size = {1, 2, 3}}, 3},
        {"cylinder", {.m_shape = eMeshShape::Cylinder, .m_size = {2, 1, 2}, .m_sides = 4}, 2},
        {"cylinder of five sides", {.m_shape = eMeshShape::Cylinder, .m_size = {2, 1, 2}, .m_sides = 5}, 2.3776f},
        {"ball of eight sides", {.m_shape = eMeshShape::Ball, .m_size = {2, 2, 4}, .m_sides = 8}, 6.438f},
        {"prism with an arch", {.m_shape = eMeshShape::Prism, .m_size = {2, 1, 1}, .m_outline = arch}, 10},
        {"the same, narrow above", {.m_shape = eMeshShape::Prism, .m_size = {2, 1, 1}, .m_top = {0, 1}, .m_outline = arch}, 4.5f},
        {"round edges",
         {.m_shape = eMeshShape::Prism, .m_size = {1, 1, 1}, .m_outline = {0, 0, 0, 1, 1, 1, 1, 0}, .m_bevel = 0.1f},
         0.9627f},
    };
    for (const auto& each : cases) {
        Mesh mesh;
        mesh.Add(each.m_part);
        for (const Vector3 from : {Vector3(), Vector3(100, 0, 0), Vector3(0, 0, 100)}) {
            float volume = 0;
            for (size_t i = 0; i < mesh.Vertices().size(); i += 4) {
                const auto at = [&](size_t corner) { return mesh.Vertices()[i + corner].m_position - from; };
                volume += (Dot(at(0), Cross(at(1), at(2))) + Dot(at(0), Cross(at(2), at(3)))) / 6;
            }
            EXPECT_NEAR(volume, each.m_volume, 0.01f) << each.m_name;
        }
    }
}

}
