#pragma once
// Small explosions and sparks anywhere in a scene. Those that have burnt out are used again.
#include "engine/core/Component.h"
#include "engine/core/Enum.h"
#include "engine/core/Vectors.h"
#include <array>
#include <string>
#include <vector>

namespace engine {
class ParticleEffect;
}

class EffectsController : public engine::Component {
public:
    enum class eEffect { EXPLOSION_SMALL, SPARKS, NUM_EFFECTS };

    static engine::Ref<EffectsController> Instance(); // the scene's
    void Play(eEffect effect, engine::Vector3 position, engine::Quaternion rotation);

    void Awake() override;

private:
    struct Kind {
        engine::Ref<engine::SceneObject> m_template;
        std::vector<engine::Ref<engine::ParticleEffect>> m_copies;
    };
    std::string m_explosionSmallTemplate, m_sparksTemplate;
    std::array<Kind, size_t(eEffect::NUM_EFFECTS)> m_effects;
    engine::Ref<engine::SceneObject> m_effectsRoot;
    static const bool g_described;
};
ENUM_NAMES(EffectsController::eEffect, EXPLOSION_SMALL, SPARKS)
