#include "engine/picture/gl/GpuMesh.h"
#include "engine/picture/CameraView.h"
#include "engine/picture/Material.h"

namespace engine {

void GpuMesh::SetLayout()
{
    const auto floats = [](GLuint place, GLint count, size_t offset) {
        glEnableVertexAttribArray(place);
        glVertexAttribPointer(place, count, GL_FLOAT, GL_FALSE, sizeof(WorldVertex), reinterpret_cast<const void*>(offset));
    };
    const auto bytes = [](GLuint place, GLboolean isShare, size_t offset) {
        glEnableVertexAttribArray(place);
        glVertexAttribPointer(place, 4, GL_UNSIGNED_BYTE, isShare, sizeof(WorldVertex), reinterpret_cast<const void*>(offset));
    };
    floats(0, 3, offsetof(WorldVertex, m_position));
    floats(1, 3, offsetof(WorldVertex, m_normal));
    floats(2, 2, offsetof(WorldVertex, m_uv));
    bytes(3, GL_TRUE, offsetof(WorldVertex, m_color));
    bytes(4, GL_TRUE, offsetof(WorldVertex, m_glow));
    bytes(5, GL_FALSE, offsetof(WorldVertex, m_shape));
}

GpuMesh::GpuMesh(GlDevice& device, const Mesh& mesh)
    : m_buffer(device.Context()), m_solidQuads(uint32_t(mesh.Vertices().size() / 4)), m_haloQuads(uint32_t(mesh.Halos().size() / 4))
{
    if (!device.Context()->HasCard()) m_faces.emplace(mesh.Vertices());
    Scratch<WorldVertex> vertices, halos;
    CameraView::Place(mesh.Vertices(), {}, {}, vertices);
    CameraView::Place(mesh.Halos(), {}, {}, halos);
    for (size_t i = 0; i < vertices.size(); ++i) vertices[i].m_isPaint = mesh.Vertices()[i].m_isPaint;
    for (size_t i = 0; i < halos.size(); ++i) halos[i].m_isPaint = mesh.Halos()[i].m_isPaint;
    vertices.insert(vertices.end(), halos.begin(), halos.end());
    m_buffer.Bind();
    SetLayout();
    m_buffer.Send(vertices.data(), vertices.size() * sizeof(WorldVertex));
    device.Counts().m_sentBytes += vertices.size() * sizeof(WorldVertex);
}

const GpuMesh& GpuMesh::Of(const Mesh& mesh, GlDevice& device)
{
    if (!mesh.m_gpu) mesh.m_gpu = std::make_shared<GpuMesh>(device, mesh);
    return *mesh.m_gpu;
}

}
