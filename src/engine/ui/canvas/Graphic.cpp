/*
 * Keeps a graphic's mesh in step with its look. Setters only mark it stale and notify the canvas;
 * Refresh later rebuilds the mesh if something it was made from has changed, lets the running
 * effects on the object rewrite it, and raises the version by which others notice. Enabling and
 * disabling report a change of order instead.
 */
#include "engine/ui/canvas/Graphic.h"
#include "engine/core/Describe.h"
#include "engine/ui/canvas/Canvas.h"
#include "engine/ui/canvas/MeshEffect.h"

namespace engine {

void Graphic::SetColor(Color color)
{
    if (color == m_color) return;
    m_color = color;
    MarkChanged();
}

void Graphic::SetMaterial(std::shared_ptr<Material> material)
{
    m_material = std::move(material);
    MarkChanged();
}

RectTransform& Graphic::GetRect() const { return RectTransform::Of(*this); }

Canvas* Graphic::GetCanvas() const { return GetAbove<Canvas>(); }

bool Graphic::IsHit(Vector2 local) const { return GetRect().LocalRect().Contains(local); }

void Graphic::MarkChanged()
{
    m_isStale = true;
    Canvas::NoteChange();
}

void Graphic::Refresh(float pixelsPerUnit)
{
    const Rect& rect = GetRect().LocalRect();
    // A move counts only if an effect asked for it during the last rebuild.
    const bool isMoved = m_dependsOnPlace && GetTransform().Version() != m_drawnPlace;
    if (!m_isStale && !isMoved && rect == m_drawnRect && pixelsPerUnit == m_mesh.m_pixelsPerUnit) return;
    // Cleared before Populate and the effects run, so that a MarkChanged from within them holds
    // for the next call.
    m_isStale = m_dependsOnPlace = false;
    m_drawnPlace = GetTransform().Version();
    m_drawnRect = rect;
    m_mesh.m_pixelsPerUnit = pixelsPerUnit;
    m_mesh.m_vertices.clear();
    Populate(m_mesh);
    // Effects run in the order of the components, each on the result of the one before.
    for (const auto& component : Owner().Components()) {
        auto* effect = dynamic_cast<MeshEffect*>(component.get());
        if (!effect || !effect->IsRunning()) continue;
        effect->Modify(m_mesh);
        m_dependsOnPlace |= effect->DependsOnPlace();
    }
    ++m_meshVersion;
}

void Graphic::OnEnable() { Canvas::NoteOrderChange(Owner()); }

void Graphic::OnDisable() { Canvas::NoteOrderChange(Owner()); }

const bool Graphic::g_described = Describe<Graphic>("Graphic")
                                      .Property<&Graphic::GetColor, &Graphic::SetColor>("color")
                                      .Property<&Graphic::GetMaterial, &Graphic::SetMaterial>("material")
                                      .Set<&Graphic::m_catchesPointers>("catches");

}
