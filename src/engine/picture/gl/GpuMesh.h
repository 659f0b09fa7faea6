#pragma once
// A mesh on the graphics card, in its own space. It goes there when it is first drawn and stays as long as the mesh lives.
#include "engine/picture/gl/GlDevice.h"
#include "engine/picture/gl/MeshFaces.h"
#include "engine/picture/Mesh.h"

namespace engine {

class GpuMesh {
public:
    GpuMesh(GlDevice& device, const Mesh& mesh);
    static const GpuMesh& Of(const Mesh& mesh, GlDevice& device);
    static void SetLayout(); // of a bound buffer with world vertices

    GpuBuffer m_buffer;
    uint32_t m_solidQuads, m_haloQuads; // first the ones, then the others
    std::optional<MeshFaces> m_faces;   // the solid ones, where there is no card
};

}
