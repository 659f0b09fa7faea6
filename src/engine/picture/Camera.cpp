#include "engine/picture/Camera.h"
#include "engine/core/Describe.h"
#include "engine/core/Layers.h"
#include <numbers>

namespace engine {

static const WorldLocal<std::vector<Camera*>> g_running;

bool ReadText(std::string_view text, LayerMask& value)
{
    value.m_bits = text.starts_with('-') ? 0xFFFFFFFF : 0;
    for (std::string_view word; NextWord(text, word);) {
        const bool isHidden = word.starts_with('-');
        const int layer = Layers::Find(word.substr(isHidden));
        if (layer < 0) return false;
        const uint32_t bit = 1u << layer;
        value.m_bits = isHidden ? value.m_bits & ~bit : value.m_bits | bit;
    }
    return true;
}

Ref<Camera> Camera::Main()
{
    const auto main = std::ranges::find_if(*g_running, [](Camera* camera) { return camera->Owner().Tag() == "MainCamera"; });
    return main == g_running->end() ? nullptr : *main;
}

std::vector<Ref<Camera>> Camera::All()
{
    std::vector<Ref<Camera>> all(g_running->begin(), g_running->end());
    std::ranges::stable_sort(all, {}, [](const Ref<Camera>& camera) { return camera->Depth(); });
    return all;
}

void Camera::OnEnable()
{
    g_running->push_back(this);
    Picture::Instance().Add(*this);
}

void Camera::OnDisable()
{
    std::erase(*g_running, this);
    Picture::Instance().Remove(*this);
}

void Camera::DrawLayer(Picture& picture) { picture.Draw(*this); }

Rect Camera::DrawnArea(Vector2 screen) const
{
    const float hidden = std::floor(m_viewport.height * screen.y * m_hiddenBelow);
    return {m_viewport.x * screen.x, m_viewport.y * screen.y + hidden, m_viewport.width * screen.x, m_viewport.height * screen.y - hidden};
}

Scratch<ImageEffect*> Camera::Effects() const
{
    Scratch<ImageEffect*> effects;
    for (const auto& component : Owner().Components())
        if (void* effect = component->IsRunning() ? component->GetType().Cast(component.get(), typeid(ImageEffect)) : nullptr)
            effects.push_back(static_cast<ImageEffect*>(effect));
    return effects;
}

Rect Camera::PixelRect() const
{
    const Vector2 size = m_target ? m_target->Size() : Picture::Instance().Size();
    return {m_viewport.x * size.x, m_viewport.y * size.y, m_viewport.width * size.x, m_viewport.height * size.y};
}

float Camera::Aspect() const
{
    const Rect rect = PixelRect();
    return m_aspect > 0 ? m_aspect : rect.height > 0 ? rect.width / rect.height : 1;
}

Matrix4 Camera::View() const { return Matrix4::Placement(GetTransform().Position(), GetTransform().Rotation(), {1, 1, 1}).Inverse(); }

Matrix4 Camera::Projection() const
{
    Matrix4 projection;
    float* m = projection.m;
    const float depth = m_far - m_near;
    if (m_isOrthographic) {
        m[0] = 1 / (m_orthographicSize * Aspect()), m[5] = 1 / m_orthographicSize;
        m[10] = 2 / depth, m[14] = -(m_far + m_near) / depth;
        return projection;
    }
    const float narrow = m_leastAspect > 0 ? std::min(Aspect() / m_leastAspect, 1.0f) : 1;
    const float zoom = narrow / std::tan(m_fieldOfView * std::numbers::pi_v<float> / 360);
    m[0] = zoom / Aspect(), m[5] = zoom;
    m[10] = (m_far + m_near) / depth, m[14] = -2 * m_far * m_near / depth;
    m[11] = 1, m[15] = 0;
    return projection;
}

Vector3 Camera::WorldToViewport(Vector3 point) const
{
    const Vector3 seen = View().Point(point);
    const Vector3 projected = Projection().Project(seen);
    return {projected.x / 2 + 0.5f, projected.y / 2 + 0.5f, seen.z};
}

Vector3 Camera::ViewportToWorld(Vector3 point) const
{
    const Matrix4 projection = Projection();
    const float reach = m_isOrthographic ? 1 : point.z;
    const Vector3 seen((point.x * 2 - 1) / projection.m[0] * reach, (point.y * 2 - 1) / projection.m[5] * reach, point.z);
    return GetTransform().Position() + GetTransform().Rotation() * seen;
}

Vector3 Camera::WorldToScreen(Vector3 point) const
{
    const Vector3 viewport = WorldToViewport(point);
    const Rect rect = PixelRect();
    return {rect.x + viewport.x * rect.width, rect.y + viewport.y * rect.height, viewport.z};
}

static Vector2 ToViewport(Vector2 screen, const Rect& rect)
{
    return {(screen.x - rect.x) / rect.width, (screen.y - rect.y) / rect.height};
}

Vector3 Camera::ScreenToWorld(Vector3 point) const { return ViewportToWorld({ToViewport(Vector2(point), PixelRect()), point.z}); }

Ray Camera::ViewportToRay(Vector2 point) const
{
    const Vector3 start = ViewportToWorld({point, m_near});
    return {start, (ViewportToWorld({point, m_far}) - start).Normalised()};
}

Ray Camera::ScreenToRay(Vector2 point) const { return ViewportToRay(ToViewport(point, PixelRect())); }

const bool Camera::g_described = Describe<Camera>("Camera")
                                     .Set<&Camera::m_fieldOfView>("field_of_view")
                                     .Set<&Camera::m_leastAspect>("least_aspect")
                                     .Set<&Camera::m_hiddenBelow>("hidden_below")
                                     .Set<&Camera::m_isOrthographic>("orthographic")
                                     .Set<&Camera::m_orthographicSize>("size")
                                     .Set<&Camera::m_near>("near")
                                     .Set<&Camera::m_far>("far")
                                     .Set<&Camera::m_depth>("depth")
                                     .Set<&Camera::m_clear>("clear")
                                     .Set<&Camera::m_background>("background")
                                     .Set<&Camera::m_viewport>("viewport")
                                     .Set<&Camera::m_cullingMask>("sees");

}
