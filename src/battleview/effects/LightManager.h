#pragma once
// The lights of a stage, and whether it is night there. A scene may set up its own; else one is made when it is first asked for.
#include "engine/core/Component.h"
#include "engine/picture/Texture.h"
#include <vector>

namespace engine {
class Light;
}

class LightManager : public engine::Component {
public:
    static LightManager& Instance();

    bool m_nightTimeLevel = false;
    std::shared_ptr<engine::Texture> m_rollingEnvMap; // what the paint of cars shows
    float m_rollingEnvMapSpeed = 1;

    void SetLightsEnabled(bool enable);
    void ResetLights(); // as the scene has them
    bool IsCarLightVfxEnabled() const;

    void Awake() override;

private:
    struct LightState {
        engine::Ref<engine::Light> m_light;
        bool m_isEnabled;
    };
    std::vector<LightState> m_lightStates;
    static const bool g_described;
};
