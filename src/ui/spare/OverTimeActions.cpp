// What graphs move over time: a rotation, the colour of a material, the speed of the game.
#include "device/DeviceSettings.h"
#include "engine/core/Describe.h"
#include "engine/core/Transform.h"
#include "engine/core/World.h"
#include "engine/graph/GraphAction.h"
#include "engine/picture/Renderer.h"
#include "foundation/maths/MathUtils.h"

namespace FsmActions {

using engine::Color;
using engine::Curve;
using engine::Describe;
using engine::GraphAction;
using engine::GraphEvent;
using engine::Quaternion;
using engine::Ref;
using engine::SceneObject;
using engine::World;

class BaseSimpleTween : public GraphAction {
protected:
    virtual void OnDerivedEnter(SceneObject& target) = 0;
    virtual void OnDerivedUpdate(float normalisedT) = 0; // not clamped; 0 during the delay

    void OnEnter() override
    {
        m_t = 0;
        m_delayRemaining = m_delay;
        OnDerivedEnter(*sceneObject);
    }
    void OnUpdate() override
    {
        const float seconds = World::Current().DeltaTime();
        if (m_delayRemaining > 0)
            m_delayRemaining = std::max(0.0f, m_delayRemaining - seconds);
        else
            m_t += seconds;
        OnDerivedUpdate(m_duration > 0 ? m_t / m_duration : float(m_delayRemaining <= 0));
        if (m_t < m_duration || m_delayRemaining > 0) return;
        Finish();
        SendEvent(m_finishEvent);
    }

    Ref<SceneObject> sceneObject = Owner();
    float m_duration = 1, m_delay = 0, m_delayRemaining = 0, m_t = 0;
    GraphEvent m_finishEvent;
    static const bool g_described;
};
const bool BaseSimpleTween::g_described = Describe<BaseSimpleTween>("FsmActions.BaseSimpleTween")
                                              .Set<&BaseSimpleTween::sceneObject>("object")
                                              .Set<&BaseSimpleTween::m_duration>("duration")
                                              .Set<&BaseSimpleTween::m_delay>("delay")
                                              .Set<&BaseSimpleTween::m_finishEvent>("event");

// <FsmActions.TweenAddRotation object="Wheel" angles="0 0 90"/>, on top of the rotation that it has
class TweenAddRotation : public BaseSimpleTween {
    Curve m_curve = Curve::Linear(0, 0, 1, 1);
    engine::Vector3 m_targetRotation;
    bool m_localRotation = true;
    Ref<engine::Transform> m_target;
    Quaternion m_start, m_end;

    void OnDerivedEnter(SceneObject& target) override
    {
        m_target = &target.GetTransform();
        m_start = m_localRotation ? m_target->LocalRotation() : m_target->Rotation();
        m_end = m_start * Quaternion::Euler(m_targetRotation);
    }
    void OnDerivedUpdate(float normalisedT) override
    {
        if (!m_target) return;
        const float way = std::clamp(m_curve.Evaluate(normalisedT), 0.0f, 1.0f);
        const Quaternion rotation = ZT::MathUtils::LerpNormalised(m_start, m_end, way);
        m_localRotation ? m_target->SetLocalRotation(rotation) : m_target->SetRotation(rotation);
    }
    static const bool g_described;
};
const bool TweenAddRotation::g_described = Describe<TweenAddRotation>("FsmActions.TweenAddRotation")
                                               .Set<&TweenAddRotation::m_curve>("curve")
                                               .Set<&TweenAddRotation::m_targetRotation>("angles")
                                               .Set<&TweenAddRotation::m_localRotation>("local");

class TweenMaterialColour : public BaseSimpleTween {
    int m_materialIndex = 0;
    Color m_target;
    std::string namedColor; // empty: "_Color"
    Curve m_rCurve = Curve::Linear(0, 0, 1, 1), m_gCurve = m_rCurve, m_bCurve = m_rCurve, m_alphaCurve = m_rCurve;
    Ref<engine::Renderer> m_renderer;
    Color m_start;

    const std::string& ColorName() const
    {
        static const std::string g_usual = "_Color";
        return namedColor.empty() ? g_usual : namedColor;
    }
    std::shared_ptr<engine::Material> FindMaterial() const // of the renderer's own; none when it has no such
    {
        if (!m_renderer || m_materialIndex < 0) return {};
        const auto& materials = m_renderer->GetMaterials();
        return size_t(m_materialIndex) < materials.size() ? materials[size_t(m_materialIndex)] : nullptr;
    }
    void OnDerivedEnter(SceneObject& target) override
    {
        m_renderer = target.Get<engine::Renderer>();
        if (const auto material = FindMaterial()) m_start = material->GetColor(ColorName());
    }
    void OnDerivedUpdate(float normalisedT) override
    {
        const auto material = FindMaterial();
        if (!material) return;
        const float t = std::clamp(normalisedT, 0.0f, 1.0f);
        const auto blend = [t](float from, float to, const Curve& curve) { return engine::Lerp(from, to, curve.Evaluate(t)); };
        material->SetColor(ColorName(), {blend(m_start.r, m_target.r, m_rCurve), blend(m_start.g, m_target.g, m_gCurve),
                                         blend(m_start.b, m_target.b, m_bCurve), blend(m_start.a, m_target.a, m_alphaCurve)});
    }
    static const bool g_described;
};
const bool TweenMaterialColour::g_described = Describe<TweenMaterialColour>("FsmActions.TweenMaterialColour")
                                                  .Set<&TweenMaterialColour::m_materialIndex>("material")
                                                  .Set<&TweenMaterialColour::m_target>("color")
                                                  .Set<&TweenMaterialColour::namedColor>("property")
                                                  .Set<&TweenMaterialColour::m_rCurve>("red_curve")
                                                  .Set<&TweenMaterialColour::m_gCurve>("green_curve")
                                                  .Set<&TweenMaterialColour::m_bCurve>("blue_curve")
                                                  .Set<&TweenMaterialColour::m_alphaCurve>("alpha_curve");

// Slows the game down or speeds it up, over unscaled time. Physics keeps its number of steps a frame.
class InterpolateTimeScale : public GraphAction {
    float m_targetScale = 1, m_time = 1, m_start = 1, m_t = 0;

    void OnEnter() override
    {
        m_start = float(World::Current().GetClock().TimeScale());
        m_t = 0;
        if (m_time > 0) return;
        SetScale(m_targetScale);
        Finish();
    }
    void OnUpdate() override
    {
        m_t += World::Current().GetClock().UnscaledDeltaTime() / m_time;
        SetScale(m_t < 1 ? engine::Lerp(m_start, m_targetScale, m_t) : m_targetScale);
        if (m_t >= 1) Finish();
    }
    static void SetScale(float scale)
    {
        engine::Clock& clock = World::Current().GetClock();
        clock.SetTimeScale(scale);
        clock.SetFixedStep(DeviceSettings::FixedDeltaTime() * scale);
    }
    static const bool g_described;
};
const bool InterpolateTimeScale::g_described = Describe<InterpolateTimeScale>("FsmActions.InterpolateTimeScale")
                                                   .Set<&InterpolateTimeScale::m_targetScale>("scale")
                                                   .Set<&InterpolateTimeScale::m_time>("time");

}
