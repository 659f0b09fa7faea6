#pragma once
// Draws the graphics on its object and below it, in the order of the tree: as a layer on the screen, or in the world. A screen canvas
// always fills the screen and is laid out for its reference size; there a world unit is a pixel. One in camera space fills its camera's
// view in the same way, but stands in the world at a distance from it. A canvas below another belongs to that one's drawing until it gets
// an order of its own; switching off the outer one hides both.
#include "engine/core/Scratch.h"
#include "engine/picture/Picture.h"
#include "engine/picture/UiBatch.h"
#include "engine/picture/Visible.h"
#include "engine/ui/canvas/CanvasList.h"
#include "engine/ui/canvas/RectTransform.h"

namespace engine {

enum class eCanvasSpace : uint8_t { Screen, Camera, World };
ENUM_NAMES(eCanvasSpace, Screen, Camera, World);

class Canvas : public Component, public ScreenLayer, public Visible {
public:
    int SortingOrder() const override; // among all canvases and cameras, or of a world canvas among what is see-through
    void SetSortingOrder(int order);
    bool HasOwnOrder() const { return m_order != INHERITED || IsRoot(); }
    void SetHasOwnOrder(bool hasOwnOrder);
    eCanvasSpace Space() const { return Root().m_space; }
    void SetSpace(eCanvasSpace space);
    Camera* GetCamera() const; // through which a canvas in the world is seen: its own or the main one; none on the screen
    void SetCamera(Ref<Camera> camera) { m_camera = camera; }

    // The smaller of width and height over their reference, so that nothing is cut off.
    float ScaleFactor() const { return Root().m_scaleFactor; }
    Vector2 ReferenceSize() const { return m_referenceSize; }
    void SetReferenceSize(Vector2 size);

    bool IsRoot() const;
    const Canvas& Root() const; // the outermost one
    RectTransform& GetRect() const { return RectTransform::Of(*this); }
    const CanvasList& Content();          // as the tree is now
    static Scratch<Canvas*> FromTheTop(); // all that draw themselves, the one drawn last first

    static void NoteChange();                         // something on some canvas moved or looks different
    static void NoteOrderChange(SceneObject& object); // graphics came, went or changed places on the object or below it

    void Awake() override;
    void OnEnable() override;
    void OnDisable() override;

    float DrawOrder() const override { return float(SortingOrder()); }
    void DrawLayer(Picture& picture) override;
    UiBatch* Batch() override;
    Bounds WorldBounds() const override;
    int VisibleLayer() const override;
    bool IsSeeThrough() const override { return true; }
    void Draw(CameraView& view) override;

private:
    friend struct CanvasWorld;
    bool IsShown() const;
    void Fit();
    void FitToCamera(const Camera& camera);
    void ChooseWhereToShow();
    void RefreshBatch();

    eCanvasSpace m_space = eCanvasSpace::Screen;
    static constexpr int INHERITED = INT32_MIN;
    int m_order = INHERITED;
    Vector2 m_referenceSize{1080, 1920};
    Ref<Camera> m_camera;
    float m_scaleFactor = 1, m_distance = 10; // from the camera that it fills
    enum class eShown : uint8_t { Nowhere, OnScreen, InWorld } m_shown = eShown::Nowhere;
    bool m_isListStale = true, m_isFitted = false;
    RectPlace m_ownPlace; // before it was fitted to the screen or a camera: in the world it has that again
    Vector3 m_ownScale;
    uint32_t m_seenChanges = 0;
    CanvasList m_list;
    UiBatch m_batch;
    static const bool g_described;
};

}
