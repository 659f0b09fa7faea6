#pragma once
// A flickering bolt between two places on a canvas: a line whose halves are pushed aside again and again, the shorter the less. It draws it
// through the Polyline on its object, with the frames of its texture in turn.
//
//     <Polyline width="84" material="UI/Bolt"/> <UILightningBolt generations="4" chaos="0.13"/>
#include "engine/core/Component.h"
#include "engine/core/Enum.h"
#include "engine/core/Random.h"
#include "engine/core/Vectors.h"

namespace engine {
class Material;
class Polyline;
class Transform;
}

class UILightningBolt : public engine::Component {
public:
    using Vector2 = engine::Vector2;
    enum class eLightningAnimMode { None, Random, Loop, PingPong };

    engine::Ref<engine::Transform> m_startObject, m_endObject; // may be missing
    Vector2 m_startPosition, m_endPosition;                    // from there, or else from the line's own place

    void Trigger(); // takes another shape

    void Awake() override;
    void Update() override;

private:
    static constexpr int MOST_GENERATIONS = 8;
    Vector2 PlaceOf(const engine::Ref<engine::Transform>& object, Vector2 position) const;
    Vector2 Aside(Vector2 way, float displacement);
    void ShowNextFrame();
    int FrameCount() const { return m_rows * m_columns; }

    int m_generations = 6;
    float m_duration = 0.05f, m_timer = 0; // seconds that a shape stays, and is left
    float m_chaosFactor = 0.15f;           // of its length
    bool m_manualMode = false;             // drawn only when it is triggered
    int m_rows = 1, m_columns = 1;         // of its texture
    eLightningAnimMode m_animMode = eLightningAnimMode::PingPong;
    bool m_randomiseStartFrame = true;
    engine::Random m_randomGenerator{1}; // its shapes are not the battle's luck
    engine::Ref<engine::Polyline> m_uiLine;
    std::shared_ptr<engine::Material> m_material;
    int m_animOffsetIndex = 0, m_animPingPongDir = 1;
    static const bool g_described;
};
ENUM_NAMES(UILightningBolt::eLightningAnimMode, None, Random, Loop, PingPong)
