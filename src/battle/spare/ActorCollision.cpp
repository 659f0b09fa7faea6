// A part of an actor that can be hit. A weak spot shows itself once it was seen, and pulses for as long as its actor lives.
#include "battle/actors/Actor.h"
#include "battle/actors/ActorHealth.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "engine/picture/MeshRenderer.h"

class ActorCollision : public engine::Component {
public:
    bool IsPotentialWeakSpot() const { return m_isWeakSpot; }
    bool IsWeakSpot() const { return m_isWeakSpot && m_isWeakSpotSeen; }
    void SetWeakSpotSeen()
    {
        if (m_isWeakSpot && !std::exchange(m_isWeakSpotSeen, true)) StartTask(Flash());
    }
    void Awake() override
    {
        m_actor = GetAbove<Actor>();
        if (!m_isWeakSpot || m_renderer) return;
        m_renderer = GetAbove<engine::MeshRenderer>();
        if (m_renderer) m_renderer->SetEnabled(false);
    }

private:
    engine::Task Flash()
    {
        constexpr float LOWEST = 0.1f, HIGHEST = 0.9f;
        if (!m_renderer || !m_actor) co_return;
        m_renderer->SetEnabled(true);
        const auto material = m_renderer->GetMaterial();
        float alpha = 1;
        for (int way = -1; m_actor && m_actor->Health->IsAlive();) {
            alpha = std::clamp(alpha + float(way) * engine::World::Current().DeltaTime(), LOWEST, way < 0 ? 1 : HIGHEST);
            if (alpha == LOWEST) way = 1;
            if (alpha == HIGHEST && way > 0) way = -1;
            material->SetMainColor(material->MainColor().WithAlpha(alpha));
            co_await engine::NextFrame();
        }
        m_renderer->SetEnabled(false);
    }
    engine::Ref<Actor> m_actor;
    engine::Ref<engine::MeshRenderer> m_renderer;
    bool m_isWeakSpot = false, m_isWeakSpotSeen = false;
    static const bool g_described;
};
const bool ActorCollision::g_described = engine::Describe<ActorCollision>("ActorCollision")
                                             .Set<&ActorCollision::m_isWeakSpot>("weak_spot")
                                             .Set<&ActorCollision::m_renderer>("renderer")
                                             .On<&ActorCollision::SetWeakSpotSeen>("SetWeakSpotSeen");
