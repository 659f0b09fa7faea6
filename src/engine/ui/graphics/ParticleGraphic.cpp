/*
 * Fills the mesh from the particle effect on the same object, which the description requires, so
 * it is used without a test.
 */
#include "engine/ui/graphics/ParticleGraphic.h"
#include "engine/core/Describe.h"

namespace engine {

void ParticleGraphic::OnEnable()
{
    Graphic::OnEnable();
    Get<ParticleEffect>()->SetOnCanvas(true);
}

void ParticleGraphic::LateUpdate()
{
    const bool isEmpty = Get<ParticleEffect>()->Count() == 0;
    // Marks the graphic while particles live and once more after the last is gone, so that the old
    // picture is cleared. After that it rests.
    if (!std::exchange(m_isEmpty, isEmpty) || !isEmpty) MarkChanged();
}

void ParticleGraphic::Populate(UiMesh& mesh)
{
    const Ref<ParticleEffect> effect = Get<ParticleEffect>();
    mesh.m_texture = effect->GetTexture();
    effect->AddToCanvas(mesh.m_vertices);
    if (m_color == Color::White()) return;
    for (UiVertex& vertex : mesh.m_vertices) vertex.m_color = Color(vertex.m_color) * m_color;
}

const bool ParticleGraphic::g_described = Describe<ParticleGraphic>("ParticleGraphic").Requires<ParticleEffect>();

}
