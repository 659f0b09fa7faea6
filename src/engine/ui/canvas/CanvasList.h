#pragma once
// What lies on a canvas, in drawing order, with the groups, masks and shades around each graphic. Collected anew only when objects come, go
// or change places; drawing and pointers both read it.
#include "engine/core/Object.h"
#include "engine/core/Vectors.h"
#include "engine/picture/UiBatch.h"
#include <cmath>
#include <vector>

namespace engine {

class Camera;
class Canvas;
class CanvasGroup;
class CanvasRaycaster;
class Graphic;
class IShade;
class Mask;
class RectTransform;
class SceneObject;

class CanvasList {
public:
    void Collect(const Canvas& canvas);
    // Whether look or place of anything has changed since the last call. The matrix takes the world to the canvas's own units.
    bool Refresh(const Matrix4& fromWorld, float pixelsPerUnit);
    void Draw(UiBatch& batch) const;
    // The graphics that catch pointers there, or did so at that time or later, the topmost first.
    void FindHits(Vector2 screenPoint, const Camera* camera, Scratch<Ref<Graphic>>& hits, double since = INFINITY) const;

private:
    // An object whose group, mask or shade holds for everything below it.
    struct Scope {
        int m_above;
        const CanvasGroup* m_group = nullptr;
        const RectTransform* m_area = nullptr; // of a mask: pointers outside miss what is below
        bool m_isClip = false;                 // cuts off by a rectangle, else by the mask's shape
        const CanvasRaycaster* m_raycaster = nullptr;
        uint8_t m_maskLevel = 0;
        bool m_isAroundHole = false; // leaves out the shape of the mask
        bool m_keepsDetail = false;
        const IShade* m_shade = nullptr; // of the control around it
        bool m_isShaded = false;         // by that one
        Color m_color = Color::White();  // of shades and groups together
        Rect m_clip = UiState::EVERYWHERE;
    };
    struct Item {
        Graphic* m_graphic;
        int m_scope;
        eUiMask m_mask = eUiMask::Inside;
        uint32_t m_meshVersion = 0, m_placeVersion = UINT32_MAX; // as last seen
        float m_detail = 1;
        Color m_tint;
        Matrix4 m_place{}; // in the canvas's own units
        Rect m_bounds{};   // of the mesh, likewise
    };
    Scratch<const Item*> Gathered(std::span<const Item* const> items) const;
    void Enter(const SceneObject& object, int scope);
    Scope Within(int scope) const;
    int Add(const Scope& scope);
    int Open(const SceneObject& object, int scope);
    int OpenMask(const Mask& mask, int scope);
    bool RefreshScope(Scope& scope, const Matrix4& fromWorld, float alphaAbove);
    bool RefreshItem(Item& item, const Matrix4& fromWorld, bool isCanvasMoved, float pixelsPerUnit);
    bool CatchesPointers(int scope, Vector2 screenPoint, const Camera* camera, double since) const;

    const Canvas* m_canvas = nullptr;
    std::vector<Scope> m_scopes;
    std::vector<Item> m_items;
    Matrix4 m_fromWorld;
};

}
