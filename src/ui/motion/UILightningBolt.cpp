#include "ui/motion/UILightningBolt.h"
#include "engine/core/Describe.h"
#include "engine/core/Scratch.h"
#include "engine/core/World.h"
#include "engine/picture/Camera.h"
#include "engine/ui/graphics/Polyline.h"

using engine::Vector2;

void UILightningBolt::Awake()
{
    m_uiLine = Get<engine::Polyline>();
    m_uiLine->SetPoints({});
    if (m_uiLine->GetMaterial() && FrameCount() > 1) {
        m_material = m_uiLine->GetMaterial()->Copy();
        m_material->SetTextureScale({1 / float(m_columns), 1 / float(m_rows)});
        m_uiLine->SetMaterial(m_material);
    }
    if (m_randomiseStartFrame) m_animOffsetIndex = m_randomGenerator.Range(0, FrameCount() - 1);
}

void UILightningBolt::Update()
{
    if (m_timer <= 0) {
        if (m_manualMode) {
            m_timer = m_duration;
            m_uiLine->SetPoints({});
        } else {
            Trigger();
        }
    }
    m_timer -= engine::World::Current().DeltaTime();
}

Vector2 UILightningBolt::PlaceOf(const engine::Ref<engine::Transform>& object, Vector2 position) const
{
    return object ? Vector2(GetTransform().InverseTransformPoint(object->Position())) + position : position;
}

// Anywhere around the line, as it is seen from the side.
Vector2 UILightningBolt::Aside(Vector2 way, float displacement)
{
    const float length = way.Length();
    if (length == 0) return {};
    const auto camera = engine::Camera::Main();
    if (camera && camera->IsOrthographic()) return Vector2(-way.y, way.x) * ((2 * m_randomGenerator.Value01() - 1) * displacement / length);
    const float share = (m_randomGenerator.Value01() + 0.1f) * std::cos(m_randomGenerator.Value01() * 2 * std::numbers::pi_v<float>);
    return Vector2(-way.y, way.x) * (share * displacement / length);
}

void UILightningBolt::Trigger()
{
    m_timer = m_duration + std::min(0.f, m_timer);
    engine::Scratch<Vector2> points;
    if (m_generations >= 0 && m_generations <= MOST_GENERATIONS) {
        const size_t count = size_t(1) << m_generations;
        points.resize(count + 1);
        points.front() = PlaceOf(m_startObject, m_startPosition);
        points.back() = PlaceOf(m_endObject, m_endPosition);
        float displacement = (points.back() - points.front()).Length() * m_chaosFactor;
        for (size_t step = count; step > 1; step /= 2, displacement /= 2)
            for (size_t i = 0; i < count; i += step)
                points[i + step / 2] = (points[i] + points[i + step]) * 0.5f + Aside(points[i + step] - points[i], displacement);
    }
    m_uiLine->SetPoints(points);
    if (m_material) ShowNextFrame();
}

void UILightningBolt::ShowNextFrame()
{
    const int count = FrameCount();
    int frame = m_animOffsetIndex;
    switch (m_animMode) {
    case eLightningAnimMode::None: frame = 0; break;
    case eLightningAnimMode::Random: frame = m_randomGenerator.Range(0, count); break;
    case eLightningAnimMode::Loop: m_animOffsetIndex = (m_animOffsetIndex + 1) % count; break;
    case eLightningAnimMode::PingPong:
        m_animOffsetIndex += m_animPingPongDir;
        if (m_animOffsetIndex >= count || m_animOffsetIndex < 0) {
            m_animPingPongDir = -m_animPingPongDir;
            m_animOffsetIndex += 2 * m_animPingPongDir;
        }
    }
    m_material->SetTextureOffset({float(frame % m_columns) / float(m_columns), float(frame / m_columns) / float(m_rows)});
    m_uiLine->SetMaterial(m_material);
}

const bool UILightningBolt::g_described = engine::Describe<UILightningBolt>("UILightningBolt")
                                              .Set<&UILightningBolt::m_startObject>("start_object")
                                              .Set<&UILightningBolt::m_startPosition>("start")
                                              .Set<&UILightningBolt::m_endObject>("end_object")
                                              .Set<&UILightningBolt::m_endPosition>("end")
                                              .Set<&UILightningBolt::m_generations>("generations")
                                              .Set<&UILightningBolt::m_duration>("duration")
                                              .Set<&UILightningBolt::m_chaosFactor>("chaos")
                                              .Set<&UILightningBolt::m_manualMode>("manual")
                                              .Set<&UILightningBolt::m_rows>("rows")
                                              .Set<&UILightningBolt::m_columns>("columns")
                                              .Set<&UILightningBolt::m_animMode>("frames")
                                              .Set<&UILightningBolt::m_randomiseStartFrame>("random_start");
