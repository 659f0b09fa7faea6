#pragma once
// Tells which faces of a mesh a camera sees. Cards find that out by themselves; where the processor draws, each corner that it needn't place
// saves far more.
#include "engine/core/Scratch.h"
#include "engine/picture/CameraView.h"

namespace engine {

class MeshFaces {
public:
    struct Sight { // of a camera, as it is in the mesh's own space
        Sight(const CameraView& view, const Matrix4& place);
        Vector3 m_eye;
        std::array<Vector4, 5> m_sides; // of what it sees: beyond them a point's distance is below zero
    };
    struct Lamp {
        Vector3 m_position;
        float m_range;
    };
    explicit MeshFaces(std::span<const MeshVertex> vertices);
    // The numbers of those that look at the eye and lie before it.
    Scratch<uint32_t> Seen(const Sight& sight) const;
    bool IsNear(uint32_t face, std::span<const Lamp> lamps) const;

private:
    struct Face {
        Vector3 m_centre;
        float m_reach;    // from there to its corners
        Vector3 m_normal; // zero: it is bent
        float m_height;   // along the normal; who is higher sees it
    };
    std::vector<Face> m_faces;
};

}
