#include "battleview/effects/LightManager.h"
#include "device/DeviceSettings.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "engine/picture/Light.h"

static const engine::WorldLocal<engine::Ref<LightManager>> g_instance;

LightManager& LightManager::Instance()
{
    if (!*g_instance) engine::World::Current().Create("LightManager").Add<LightManager>();
    return **g_instance;
}

void LightManager::Awake()
{
    *g_instance = this;
    for (const auto& light : engine::World::Current().FindAll<engine::Light>()) m_lightStates.push_back({light, light->IsEnabled()});
    if (!m_rollingEnvMap) m_rollingEnvMap = engine::Assets::Load<engine::Texture>("Textures/RollingEnvMaps/default");
}

void LightManager::SetLightsEnabled(bool enable)
{
    for (const LightState& state : m_lightStates)
        if (state.m_light) state.m_light->SetEnabled(enable);
}

void LightManager::ResetLights()
{
    for (const LightState& state : m_lightStates)
        if (state.m_light) state.m_light->SetEnabled(state.m_isEnabled);
}

bool LightManager::IsCarLightVfxEnabled() const { return m_nightTimeLevel && DeviceSettings::CarLightVFX(); }

const bool LightManager::g_described = engine::Describe<LightManager>("LightManager")
                                           .Set<&LightManager::m_nightTimeLevel>("night")
                                           .Set<&LightManager::m_rollingEnvMap>("rolling_env_map")
                                           .Set<&LightManager::m_rollingEnvMapSpeed>("rolling_env_map_speed");
