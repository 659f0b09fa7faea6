#pragma once
// Something that is drawn on a canvas and may catch pointers. A class says what it looks like in Populate, which is called only when its
// look or size has changed.
#include "engine/picture/Material.h"
#include "engine/picture/UiVertex.h"
#include "engine/ui/canvas/CanvasRenderer.h"
#include "engine/ui/canvas/RectTransform.h"

namespace engine {

class Canvas;

// Quads of a graphic, around its pivot, in its own units.
struct UiMesh {
    std::vector<UiVertex> m_vertices;
    std::shared_ptr<Texture> m_texture;
    float m_pixelsPerUnit = 1; // how large it will be on the screen: pictures and letters take the sharpest shape for it
};

class Graphic : public Component, public CanvasRenderer {
public:
    Color GetColor() const { return m_color; }
    void SetColor(Color color);
    float Alpha() const { return m_color.a; }
    void SetAlpha(float alpha) { SetColor(m_color.WithAlpha(alpha)); }
    bool CatchesPointers() const { return m_catchesPointers; } // else they reach what lies below
    void SetCatchesPointers(bool catches) { m_catchesPointers = catches; }
    const std::shared_ptr<Material>& GetMaterial() const { return m_material; } // none: usual blending
    void SetMaterial(std::shared_ptr<Material> material);

    RectTransform& GetRect() const;
    Canvas* GetCanvas() const;                             // the nearest one above, none outside of canvases
    virtual bool IsHit(Vector2 local) const;               // within its rectangle
    virtual bool Draws() const { return true; }            // else it only catches pointers
    void MarkChanged();                                    // its look: it is populated anew before the next frame is drawn
    void Refresh(float pixelsPerUnit);                     // its mesh, when its look or size has changed
    const UiMesh& Mesh() const { return m_mesh; }          // with the effects on its object
    uint32_t MeshVersion() const { return m_meshVersion; } // another number for another mesh

    void OnEnable() override;
    void OnDisable() override;

protected:
    virtual void Populate(UiMesh& mesh) = 0;
    bool m_catchesPointers = true;
    Color m_color = Color::White();

private:
    std::shared_ptr<Material> m_material;
    UiMesh m_mesh;
    Rect m_drawnRect;
    uint32_t m_meshVersion = 0, m_drawnPlace = 0;
    bool m_isStale = true, m_dependsOnPlace = false;
    static const bool g_described;
};

}
