#pragma once
// Effects that reach from one place on the screen to another, one after the other or together. What is 1080 units high spans the way.
#include "engine/core/Component.h"
#include "engine/core/Vectors.h"
#include <vector>

class TargetedEffect : public engine::Component {
public:
    struct Effect {
        engine::Ref<engine::SceneObject> m_effect;
        float m_delay = 0, m_duration = 0; // seconds
        static const bool g_described;
    };
    void Play(float delay, engine::Vector2 source, engine::Vector2 destination); // places from 0 to 1
    void OnDisable() override;

private:
    engine::Task Run(float delay, engine::Vector2 source, engine::Vector2 destination);
    engine::Task Show(Effect effect, engine::Vector2 way);
    void HideAll() const;
    std::vector<Effect> m_effects;
    float m_scale = 1;
    int m_activeEffects = 0;
    static const bool g_described;
};
