#pragma once
// Looks at the world and draws what it sees onto the screen or into a texture. Canvases and cameras share one drawing order.
#include "engine/picture/Picture.h"
#include "engine/picture/Ray.h"

namespace engine {

enum class eCameraClear : uint8_t { Sky, Color, Depth }; // what it draws over; Depth: over what is there
ENUM_NAMES(eCameraClear, Sky, Color, Depth);

struct LayerMask {
    uint32_t m_bits = 0xFFFFFFFF;
};
bool ReadText(std::string_view text, LayerMask& value); // "Enemy PlayerHeroes", or "-Enemy" for all but that

// A component on a camera's object that changes the finished image: usually by Picture::Copy from the one to the other.
class ImageEffect {
public:
    virtual void OnRenderImage(Picture& picture, Texture& source, Texture* destination) = 0; // none: the screen

protected:
    ~ImageEffect() = default;
};

class Camera : public Component, public ScreenLayer {
public:
    static Ref<Camera> Main();             // the first that runs with the tag "MainCamera"
    static std::vector<Ref<Camera>> All(); // that run, in drawing order

    float FieldOfView() const { return m_fieldOfView; } // vertical, in degrees
    void SetFieldOfView(float degrees) { m_fieldOfView = degrees; }
    float HiddenBelow() const { return m_hiddenBelow; } // the lowest share of its picture that something covers: nothing is drawn there
    void SetHiddenBelow(float share) { m_hiddenBelow = std::clamp(share, 0.f, 1.f); }
    bool IsOrthographic() const { return m_isOrthographic; }
    void SetOrthographic(bool isOrthographic) { m_isOrthographic = isOrthographic; }
    float OrthographicSize() const { return m_orthographicSize; } // half of the height that is seen
    void SetOrthographicSize(float size) { m_orthographicSize = size; }
    float NearClipPlane() const { return m_near; }
    float FarClipPlane() const { return m_far; }
    void SetClipPlanes(float nearest, float farthest) { m_near = nearest, m_far = farthest; }
    float Depth() const { return m_depth; } // its place in the drawing order
    void SetDepth(float depth) { m_depth = depth; }
    uint32_t CullingMask() const { return m_cullingMask.m_bits; } // a bit for each layer that is seen
    void SetCullingMask(uint32_t mask) { m_cullingMask.m_bits = mask; }
    const Rect& ViewportRect() const { return m_viewport; } // its part of the screen, from 0 to 1
    void SetViewportRect(Rect rect) { m_viewport = rect; }
    float Aspect() const; // of its part of the screen unless set
    void SetAspect(float aspect) { m_aspect = aspect; }
    const std::shared_ptr<Texture>& Target() const { return m_target; } // none: the screen
    void SetTarget(std::shared_ptr<Texture> target) { m_target = std::move(target); }
    void SetClear(eCameraClear clear, Color background = {}) { m_clear = clear, m_background = background; }
    eCameraClear Clear() const { return m_clear; }
    Color Background() const { return m_background; }

    Rect PixelRect() const; // its part of the screen or of its target
    Matrix4 View() const;   // from the world to the camera, which looks along z
    Matrix4 Projection() const;
    // Viewport points go from 0 to 1, screen points are pixels; z is the distance in front of the camera.
    Vector3 WorldToViewport(Vector3 point) const;
    Vector3 ViewportToWorld(Vector3 point) const;
    Vector3 WorldToScreen(Vector3 point) const;
    Vector3 ScreenToWorld(Vector3 point) const;
    Ray ViewportToRay(Vector2 point) const;
    Ray ScreenToRay(Vector2 point) const;

    void OnEnable() override;
    void OnDisable() override;
    float DrawOrder() const override { return m_depth; }
    void DrawLayer(Picture& picture) override;
    bool IsOnScreen() const override { return !m_target; }
    Rect DrawnArea(Vector2 screen) const override;
    bool IsSolid() const override { return m_clear != eCameraClear::Depth && Effects().empty(); }
    bool ShowsWorld() const override { return true; }
    Scratch<ImageEffect*> Effects() const; // that change its image now

private:
    float m_leastAspect = 0; // on narrower parts of the screen the width that is seen stays, and more shows above and below
    float m_fieldOfView = 60, m_orthographicSize = 5, m_near = 0.1f, m_far = 500, m_depth = 0, m_aspect = 0;
    bool m_isOrthographic = false;
    float m_hiddenBelow = 0;
    LayerMask m_cullingMask;
    eCameraClear m_clear = eCameraClear::Sky;
    Color m_background;
    Rect m_viewport{0, 0, 1, 1};
    std::shared_ptr<Texture> m_target;
    static const bool g_described;
};

}
