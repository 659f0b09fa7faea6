#include "engine/picture/ShadowBlob.h"
#include "engine/core/Describe.h"
#include "engine/picture/CameraView.h"
#include "engine/picture/Picture.h"

namespace engine {

static constexpr float ABOVE_ROAD = 0.01f;

Bounds ShadowBlob::WorldBounds() const
{
    const Vector3 at = GetTransform().Position();
    const float reach = std::max(m_size.x, m_size.y);
    return {{at.x, m_ground, at.z}, {reach, ABOVE_ROAD, reach}};
}

void ShadowBlob::Draw(CameraView& view)
{
    const Vector3 at = GetTransform().Position();
    const float strength = 1 - std::clamp((at.y - m_ground) / m_reach, 0.0f, 1.0f);
    if (strength <= 0 || Picture::Instance().GetQuality().m_shadowQuality == eShadowQuality::Disable) return;
    const auto flat = [](Vector3 axis) { return Vector3(axis.x, 0, axis.z).Normalised(); };
    const Vector3 right = flat(GetTransform().Right()) * m_size.x, ahead = flat(GetTransform().Forward()) * m_size.y;
    std::array<WorldVertex, 4> corners;
    constexpr Vector2 UV[] = {{0, 0}, {0, 1}, {1, 1}, {1, 0}};
    for (size_t i = 0; i < 4; ++i) {
        corners[i].m_position = Vector3(at.x, m_ground + ABOVE_ROAD, at.z) + right * (UV[i].x - 0.5f) + ahead * (UV[i].y - 0.5f);
        corners[i].m_uv = UV[i];
        corners[i].m_color = m_color.WithAlpha(m_color.a * strength);
        corners[i].m_shape = eWorldShape::Disc;
        corners[i].m_light = m_isLight ? 255 : 0;
    }
    view.AddSeeThrough(corners);
}

const bool ShadowBlob::g_described = Describe<ShadowBlob>("Shadow")
                                         .Set<&ShadowBlob::m_size>("size")
                                         .Set<&ShadowBlob::m_ground>("ground")
                                         .Set<&ShadowBlob::m_reach>("reach")
                                         .Set<&ShadowBlob::m_color>("color")
                                         .Set<&ShadowBlob::m_isLight>("light");

}
