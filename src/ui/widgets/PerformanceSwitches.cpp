// Parts of a scene that only strong devices show, or that look different on weak ones. Each looks when it wakes and whenever it is enabled.
#include "device/DeviceSettings.h"
#include "engine/core/Describe.h"
#include "engine/core/SceneObject.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Material.h"
#include "engine/picture/Texture.h"
#include "ui/widgets/SimpleStateMachine.h"

using engine::Describe, engine::Ref;

static eDevicePerformance Rating() // without one a device is an average one
{
    const eDevicePerformance rating = DeviceSettings::CurrentPerformance();
    return rating == eDevicePerformance::UNKNOWN ? eDevicePerformance::MED : rating;
}

// <SwitchForPerformance for="HIGH BEST" objects="Fountain" components="Sparks:ParticleEffect"/>
class SwitchForPerformance : public engine::Component {
public:
    void UpdateState() { SetPerformance(Rating()); }
    void SetPerformance(eDevicePerformance level)
    {
        const bool isOn = std::ranges::count(m_enabledFor, level);
        for (const Ref<engine::SceneObject>& object : m_objects)
            if (object) object->SetActive(isOn);
        for (const Ref<engine::Component>& component : m_components)
            if (component) component->SetEnabled(isOn);
    }
    void OnEnable() override { UpdateState(); }

private:
    std::vector<eDevicePerformance> m_enabledFor;
    std::vector<Ref<engine::SceneObject>> m_objects;
    std::vector<Ref<engine::Component>> m_components;
    static const bool g_described;
};
const bool SwitchForPerformance::g_described = Describe<SwitchForPerformance>("SwitchForPerformance")
                                                   .Set<&SwitchForPerformance::m_enabledFor>("for")
                                                   .Set<&SwitchForPerformance::m_objects>("objects")
                                                   .Set<&SwitchForPerformance::m_components>("components");

// Sets the state machine on its object to "LOW", "MED", "HIGH" or "BEST", or to what a mapping puts in its place.
class SetStateByPerformance : public engine::Component {
public:
    struct StateMapping {
        eDevicePerformance m_source = eDevicePerformance::UNKNOWN, m_target = eDevicePerformance::UNKNOWN;
        static const bool g_described;
    };
    void UpdateState() { SetPerformance(Rating()); }
    void SetPerformance(eDevicePerformance level)
    {
        const auto mapping = std::ranges::find(m_mappings, level, &StateMapping::m_source);
        Get<ZT::SimpleStateMachine>()->SetState(engine::EnumText(mapping == m_mappings.end() ? level : mapping->m_target));
    }
    void OnEnable() override { UpdateState(); }

private:
    std::vector<StateMapping> m_mappings;
    static const bool g_described;
};
const bool SetStateByPerformance::StateMapping::g_described =
    Describe<StateMapping>("SetStateByPerformance.StateMapping").Set<&StateMapping::m_source>("from").Set<&StateMapping::m_target>("to");
const bool SetStateByPerformance::g_described = Describe<SetStateByPerformance>("SetStateByPerformance")
                                                    .Set<&SetStateByPerformance::m_mappings>("map")
                                                    .Requires<ZT::SimpleStateMachine>();

// Hides its own object on weaker devices. While nobody has rated the device it stays as it is.
class DisableSceneObjectForPerformance : public engine::Component {
public:
    void OnEnable() override
    {
        const eDevicePerformance rating = DeviceSettings::CurrentPerformance();
        if (rating != eDevicePerformance::UNKNOWN) Owner().SetActive(rating >= m_minPerformanceLevel);
    }

private:
    eDevicePerformance m_minPerformanceLevel = eDevicePerformance::LOW;
    static const bool g_described;
};
const bool DisableSceneObjectForPerformance::g_described = Describe<DisableSceneObjectForPerformance>("DisableSceneObjectForPerformance")
                                                               .Set<&DisableSceneObjectForPerformance::m_minPerformanceLevel>("from");

// Names the state by who draws.
class SwitchStateForGraphicsAPI : public engine::Component {
public:
    void SwitchState()
    {
        if (const auto states = Get<ZT::SimpleStateMachine>()) states->SetState(m_isMetal ? m_metalState : m_glesState);
    }
    void OnEnable() override { SwitchState(); }

private:
    std::string m_glesState, m_metalState;
    bool m_isMetal = false;
    static const bool g_described;
};
const bool SwitchStateForGraphicsAPI::g_described = Describe<SwitchStateForGraphicsAPI>("SwitchStateForGraphicsAPI")
                                                        .Set<&SwitchStateForGraphicsAPI::m_glesState>("gles")
                                                        .Set<&SwitchStateForGraphicsAPI::m_metalState>("metal")
                                                        .Set<&SwitchStateForGraphicsAPI::m_isMetal>("is_metal");

// And by the system. Whatever isn't made for the other one shows the first state.
class SwitchStateForPlatform : public engine::Component {
public:
    void SwitchState()
    {
        if (const auto states = Get<ZT::SimpleStateMachine>()) states->SetState(m_androidState);
    }
    void OnEnable() override { SwitchState(); }

private:
    std::string m_androidState, m_iosState;
    static const bool g_described;
};
const bool SwitchStateForPlatform::g_described = Describe<SwitchStateForPlatform>("SwitchStateForPlatform")
                                                     .Set<&SwitchStateForPlatform::m_androidState>("android")
                                                     .Set<&SwitchStateForPlatform::m_iosState>("ios");

// On a camera: its image goes into a smaller texture, which others then show.
class DownsampleRenderTarget : public engine::Component, public engine::ImageEffect {
public:
    void OnRenderImage(engine::Picture& picture, engine::Texture& source, engine::Texture*) override
    {
        if (m_targetTexture) picture.Copy(source, m_targetTexture.get(), m_material.get());
    }

private:
    std::shared_ptr<engine::Texture> m_targetTexture;
    std::shared_ptr<engine::Material> m_material; // none: a plain copy
    static const bool g_described;
};
const bool DownsampleRenderTarget::g_described = Describe<DownsampleRenderTarget>("DownsampleRenderTarget")
                                                     .Set<&DownsampleRenderTarget::m_targetTexture>("target")
                                                     .Set<&DownsampleRenderTarget::m_material>("material");
