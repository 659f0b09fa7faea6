// What stages do with their lights, and what depends on them.
#include "battleview/effects/LightManager.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "engine/graph/GraphAction.h"
#include "engine/picture/Light.h"
#include "engine/picture/MeshRenderer.h"
#include "foundation/scene/TrackedObject.h"
#include "ui/dd/DD_SetMaterialByState.h"

using engine::Describe;
using engine::World;

// Dark until the stage begins, then it comes on once.
class InGameLight : public ZT::TrackedActiveObject<InGameLight> {
public:
    void FadeIn(float delay, float duration)
    {
        if (!std::exchange(m_hasActivated, true)) StartTask(Fade(delay, duration));
    }
    void Awake() override
    {
        m_light = Get<engine::Light>();
        m_baseIntensity = m_light->Intensity();
    }
    void Start() override
    {
        if (!m_hasActivated) m_light->SetIntensity(0);
    }

private:
    engine::Task Fade(float delay, float duration)
    {
        if (delay != 0) co_await engine::Seconds(double(delay));
        for (float t = 0; t < duration;) {
            t += World::Current().DeltaTime();
            m_light->SetIntensity(m_baseIntensity * t / duration);
            co_await engine::NextFrame();
        }
        m_light->SetIntensity(m_baseIntensity);
    }
    engine::Ref<engine::Light> m_light;
    float m_baseIntensity = 0;
    bool m_hasActivated = false;
    static const bool g_described;
};
const bool InGameLight::g_described = Describe<InGameLight>("InGameLight");

namespace Match3 {

class ActivateInGameLights : public engine::GraphAction {
    void OnEnter() override
    {
        for (const auto& light : std::vector(InGameLight::GetInstances())) light->FadeIn(m_delay, m_duration);
        Finish();
    }
    float m_delay = 0, m_duration = 0; // seconds
    static const bool g_described;
};
const bool ActivateInGameLights::g_described = Describe<ActivateInGameLights>("Match3.ActivateInGameLights")
                                                   .Set<&ActivateInGameLights::m_delay>("delay")
                                                   .Set<&ActivateInGameLights::m_duration>("duration");

}

// A storm: the light on its object flares up now and then, and goes down with each frame.
class LightningFlash : public engine::Component {
public:
    void Start() override { thisLight = Get<engine::Light>(); }
    void Update() override
    {
        if (countDown < 0) {
            thisLight->SetIntensity(peakIntensity);
            countDown = World::Current().GetRandom().Range(0.1f, randomRangeUpper);
        } else {
            thisLight->SetIntensity(thisLight->Intensity() - intensityReductionAmmount);
            countDown -= World::Current().DeltaTime();
        }
    }

private:
    float peakIntensity = 0, randomRangeUpper = 0, intensityReductionAmmount = 0;
    float countDown = 0; // seconds
    engine::Ref<engine::Light> thisLight;
    static const bool g_described;
};
const bool LightningFlash::g_described = Describe<LightningFlash>("LightningFlash")
                                             .Set<&LightningFlash::peakIntensity>("peak")
                                             .Set<&LightningFlash::randomRangeUpper>("longest_pause")
                                             .Set<&LightningFlash::intensityReductionAmmount>("fade");

namespace ZT {

class NightTimeOnly : public engine::Component {
public:
    void Awake() override { Show(); }
    void OnEnable() override { Show(); }

private:
    void Show() { Owner().SetActive(LightManager::Instance().m_nightTimeLevel); }
    static const bool g_described;
};
const bool NightTimeOnly::g_described = Describe<NightTimeOnly>("ZT.NightTimeOnly");

}

// The city's lights roll over the paint of a car, whichever colour it takes.
class CarPaintRollingEnvMap : public engine::Component {
public:
    void Awake() override
    {
        m_renderer = Get<engine::MeshRenderer>();
        m_materialState = Get<ZT::DD_SetMaterialByState>();
        UpdateMaterial();
    }
    void OnEnable() override
    {
        if (m_materialState) m_materialState->OnMaterialChanged.Add({this, &CarPaintRollingEnvMap::UpdateMaterial});
    }
    void OnDisable() override
    {
        if (m_materialState) m_materialState->OnMaterialChanged.Remove({this, &CarPaintRollingEnvMap::UpdateMaterial});
    }

private:
    void UpdateMaterial()
    {
        if (!m_renderer || !m_renderer->SharedMaterial()) return;
        const LightManager& lights = LightManager::Instance();
        const auto material = m_renderer->SharedMaterial()->Copy();
        material->SetTexture("_EnvMap", lights.m_rollingEnvMap);
        material->SetKeyword("ENVMAP", bool(lights.m_rollingEnvMap));
        if (lights.m_rollingEnvMap) material->SetFloat("_EnvMapSpeed", lights.m_rollingEnvMapSpeed);
        m_renderer->SetSharedMaterial(material);
    }
    engine::Ref<engine::MeshRenderer> m_renderer;
    engine::Ref<ZT::DD_SetMaterialByState> m_materialState;
    static const bool g_described;
};
const bool CarPaintRollingEnvMap::g_described = Describe<CarPaintRollingEnvMap>("CarPaintRollingEnvMap");
