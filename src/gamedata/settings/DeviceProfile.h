#pragma once
// What a device of one class of performance draws, and how.
#include "engine/picture/Quality.h"
#include "gamedata/GameEnums.h"

namespace ZT {
class DictSerialiser;
}

class DeviceProfile {
public:
    enum class eMSAA { MSAA_OFF = 0, MSAA_2X = 2, MSAA_4X = 4, MSAA_8X = 8 }; // samples for each pixel
    enum class eShaderLOD { LOW = 300, MED = 400, HIGH = 500, BEST = 600 };

    eDevicePerformance m_quality = eDevicePerformance::UNKNOWN;
    int m_pixelLightCount = 1;
    bool m_halfSizedTextures = false;
    engine::eAnisotropic m_anisotropic = engine::eAnisotropic::Disable;
    eMSAA m_antiAliasing = eMSAA::MSAA_OFF;
    bool m_softParticles = false, m_reflectionProbes = false;
    engine::eShadowQuality m_shadowQuality = engine::eShadowQuality::HardOnly;
    engine::eShadowResolution m_shadowResolution = engine::eShadowResolution::Low;
    float m_shadowDistance = 20;
    int m_shadowCascades = 0;
    engine::eSkinWeights m_skinWeights = engine::eSkinWeights::TwoBones;
    float m_lodBias = 2;
    bool m_carLightVFX = false;
    bool m_allowScreenshotUpload = false;
    float m_fixedTimeDelta = 0.032f;                 // seconds
    std::vector<std::string> m_disabledSceneObjects; // by their ids
    eShaderLOD m_mainShaderLOD = eShaderLOD::BEST;

    bool IsDisabledSceneObject(const std::string& id) const;
    void ApplyTo(engine::Quality& quality) const; // all that concerns the picture
    void Serialise(ZT::DictSerialiser& serialiser);
};
ENUM_NAMES(DeviceProfile::eMSAA, MSAA_OFF, MSAA_2X, MSAA_4X, MSAA_8X)
ENUM_NAMES(DeviceProfile::eShaderLOD, LOW, MED, HIGH, BEST)
