// What is seen of a branch: renderers, materials, particles, cameras, sizes.
#include "engine/core/World.h"
#include "engine/picture/Camera.h"
#include "engine/picture/MeshRenderer.h"
#include "engine/picture/ParticleEffect.h"
#include "engine/picture/Picture.h"
#include "engine/ui/canvas/RectTransform.h"
#include "foundation/scene/MessageRelays.h"
#include "foundation/scene/SceneObjectUtils.h"

namespace ZT::SceneObjectUtils {

using engine::Renderer;

Ref<Renderer> FindFirstChildRenderer(const SceneObject& root) { return root.GetBelow<Renderer>(true); }

Ref<engine::Camera> FindCameraForLayer(int layer)
{
    // The mask has one bit for each layer: layer 5 is seen when bit 5 is set, as in 0x20. The "&
    // 31" keeps the shift within 0 to 31, so 33 tests bit 1.
    for (const Ref<engine::Camera>& camera : engine::Camera::All())
        if (camera->CullingMask() >> (layer & 31) & 1) return camera;
    return {};
}

void ToggleRendering(SceneObject& root, bool toggle)
{
    // Sets the renderers' own switch and leaves the objects' active flags alone. Inactive objects
    // are included, so they show the right state when they come back.
    for (const Ref<Renderer>& renderer : root.GetAllBelow<Renderer>(true)) renderer->SetEnabled(toggle);
}

// The list of renderers includes the root's own, which the comparison of owners leaves out. The
// others must each have a material, as it is used without a test.
template <class F> static void ForEachMaterialBelow(SceneObject& root, const F& action)
{
    for (const Ref<Renderer>& renderer : root.GetAllBelow<Renderer>(true))
        if (&renderer->Owner() != &root) action(*renderer->GetMaterial());
}

void SwitchShader(SceneObject& root, const std::string& shaderName)
{
    ForEachMaterialBelow(root, [&](engine::Material& material) { material.SetShader(shaderName); });
}

void SetMaterialAlpha(SceneObject& root, float alpha)
{
    // Only the alpha is replaced; the colour is read from each material and written back.
    ForEachMaterialBelow(root, [&](engine::Material& material) { material.SetMainColor(material.MainColor().WithAlpha(alpha)); });
}

// Goes through the shared materials of a renderer, passing over empty entries and materials
// without a main texture. Other textures are not prepared.
static void Prepare(const Renderer& renderer)
{
    for (const std::shared_ptr<engine::Material>& material : renderer.SharedMaterials())
        if (material && material->MainTexture()) engine::Picture::Instance().Prepare(*material->MainTexture());
}

void ForceMaterialsToLoad(const SceneObject& root)
{
    for (const Ref<Renderer>& renderer : root.GetAllBelow<Renderer>(true)) Prepare(*renderer);
}

void PrimeAllActiveMaterials()
{
    for (const Ref<Renderer>& renderer : engine::World::Current().FindAll<Renderer>()) Prepare(*renderer);
}

void StopAllParticles(SceneObject& root, bool recursive)
{
    if (const Ref<engine::ParticleEffect> particles = root.Get<engine::ParticleEffect>()) particles->Stop(recursive);
}

RelayVisibilityMessages& AddRelayVisibilityComponent(SceneObject& root)
{
    // A relay found in the branch is handed back instead of adding a second one.
    if (const Ref<RelayVisibilityMessages> relay = root.GetBelow<RelayVisibilityMessages>()) return *relay;
    const Ref<Renderer> renderer = FindFirstChildRenderer(root);
    // Goes on the object that has the renderer, or on the root when nothing in the branch has one.
    return (renderer ? renderer->Owner() : root).Add<RelayVisibilityMessages>();
}

engine::Bounds GetMeshBounds(const SceneObject& root, bool includeInactive)
{
    engine::Bounds bounds;
    for (const Ref<engine::MeshRenderer>& mesh : root.GetAllBelow<engine::MeshRenderer>(includeInactive)) {
        // Zero extents mean that no box has been taken yet. The first mesh replaces the empty box
        // instead of growing it, otherwise a mesh from 10 to 12 would give 0 to 12.
        if (bounds.m_extents == engine::Vector3())
            bounds = mesh->WorldBounds();
        else
            bounds.Encapsulate(mesh->WorldBounds());
    }
    return bounds;
}

engine::Rect RectTransformToViewportBounds(const engine::RectTransform& rect) { return rect.ViewportBounds(); }

}
