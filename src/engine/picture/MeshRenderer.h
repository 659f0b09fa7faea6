#pragma once
// Shows a mesh: one shape, <Mesh shape="Box" size="1 0.5 2" color="#F2555A"/>, or many, each an inner <part .../> with such words.
// <Mesh joined="true"/> is put together from the meshes below it, as they stand when it is first shown, and draws them as one. Those with a
// material stay by themselves, the others take its own.
#include "engine/picture/Mesh.h"
#include "engine/picture/Renderer.h"

namespace engine {

class MeshPlan;

class MeshRenderer : public Renderer, public MeshPart {
public:
    const Mesh& GetMesh() const; // built when it is first needed
    std::shared_ptr<const Mesh> SharedMesh() const { return GetMesh(), m_mesh; }
    void SetMesh(std::shared_ptr<const Mesh> mesh) { m_mesh = std::move(mesh), m_isGiven = true; }
    Bounds LocalBounds() const { return GetMesh().GetBounds(); }
    Bounds WorldBounds() const override;
    bool IsSeeThrough() const override;
    void Draw(CameraView& view) override;
    void OnEnable() override;

private:
    void AddTo(MeshPlan& plan, const Matrix4& place) const;
    std::vector<MeshPart> m_parts;
    bool m_isJoined = false, m_isInOther = false; // of the meshes below it; drawn by one above it
    bool m_isGiven = false;                       // instead of its own parts
    mutable std::shared_ptr<const Mesh> m_mesh;
    static const bool g_described;
};

}
