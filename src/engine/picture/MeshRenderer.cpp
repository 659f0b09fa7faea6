#include "engine/picture/MeshRenderer.h"
#include "engine/core/Describe.h"
#include "engine/picture/CameraView.h"
#include "engine/picture/MeshPlan.h"

namespace engine {

static Matrix4 PlaceBelow(const SceneObject& top, const SceneObject& object)
{
    Matrix4 place;
    for (const SceneObject* one = &object; one != &top; one = one->Parent()) {
        const Transform& transform = one->GetTransform();
        place = Matrix4::Placement(transform.LocalPosition(), transform.LocalRotation(), transform.LocalScale()) * place;
    }
    return place;
}

void MeshRenderer::AddTo(MeshPlan& plan, const Matrix4& place) const
{
    for (const MeshPart& part : m_parts) plan.Add(part, place);
    if (m_parts.empty() && !m_isJoined) plan.Add(*this, place);
    if (!m_isJoined || m_isInOther) return;
    for (const Ref<MeshRenderer>& one : Owner().GetAllBelow<MeshRenderer>())
        if (one->m_isInOther) one->AddTo(plan, PlaceBelow(Owner(), one->Owner()));
}

const Mesh& MeshRenderer::GetMesh() const
{
    if (!m_mesh) {
        MeshPlan plan;
        AddTo(plan, {});
        m_mesh = plan.Build();
    }
    return *m_mesh;
}

void MeshRenderer::OnEnable()
{
    // Objects wake from the top down, so those below haven't shown themselves yet.
    if (m_isJoined && !m_isInOther)
        for (const Ref<MeshRenderer>& one : Owner().GetAllBelow<MeshRenderer>()) {
            if (one.Get() == this || one->SharedMaterial() || one->m_isGiven) continue;
            one->m_isInOther = true;
            one->SetSharedMaterial(SharedMaterial());
        }
    if (!m_isInOther) Show();
}

Bounds MeshRenderer::WorldBounds() const
{
    const Bounds local = LocalBounds();
    const Matrix4& place = GetTransform().ToWorld();
    const auto reach = [&](int row) {
        const float* m = place.m + row;
        return std::abs(m[0]) * local.m_extents.x + std::abs(m[4]) * local.m_extents.y + std::abs(m[8]) * local.m_extents.z;
    };
    return {place.Point(local.m_centre), {reach(0), reach(1), reach(2)}};
}

bool MeshRenderer::IsSeeThrough() const
{
    const Material* material = m_materials[0].get();
    return material && (material->MainColor().a < 1 || material->HasKeyword("ADDITIVE") || material->HasKeyword("TRANSPARENT"));
}

void MeshRenderer::Draw(CameraView& view)
{
    static const Material g_plain;
    view.Draw(GetMesh(), GetTransform().ToWorld(), m_materials[0] ? *m_materials[0] : g_plain);
}

const bool MeshRenderer::g_described =
    Describe<MeshRenderer>("Mesh").Set<&MeshRenderer::m_parts>("part").Set<&MeshRenderer::m_isJoined>("joined");

}
