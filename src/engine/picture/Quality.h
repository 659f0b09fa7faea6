#pragma once
// How much work the picture may make. What this renderer has no use for is kept and can be read back.
#include "engine/core/Enum.h"
#include <cstdint>

namespace engine {

enum class eAnisotropic : uint8_t { Disable, Enable, ForceEnable };
ENUM_NAMES(eAnisotropic, Disable, Enable, ForceEnable)
enum class eShadowQuality : uint8_t { Disable, HardOnly, All };
ENUM_NAMES(eShadowQuality, Disable, HardOnly, All)
enum class eShadowResolution : uint8_t { Low, Medium, High, VeryHigh };
ENUM_NAMES(eShadowResolution, Low, Medium, High, VeryHigh)
enum class eSkinWeights : uint8_t { OneBone = 1, TwoBones = 2, FourBones = 4, Unlimited = 255 };
ENUM_NAMES(eSkinWeights, OneBone, TwoBones, FourBones, Unlimited)

struct Quality {
    int m_vsyncCount = 1;        // screen refreshes for each frame; 0: don't wait
    int m_targetFrameRate = -1;  // -1: as the screen goes
    int m_antiAliasing = 4;      // samples for each pixel of what cameras see: 0, 2, 4 or 8
    float m_resolutionScale = 1; // of what cameras see; canvases stay sharp
    int m_textureLimit = 0;      // 1: textures of half the size
    eAnisotropic m_anisotropic = eAnisotropic::Enable;
    int m_pixelLightCount = 4;                            // point lights at once
    eShadowQuality m_shadowQuality = eShadowQuality::All; // HardOnly: wet roads are dry
    eShadowResolution m_shadowResolution = eShadowResolution::Medium;
    float m_shadowDistance = 60;
    int m_shadowCascades = 0;
    eSkinWeights m_skinWeights = eSkinWeights::TwoBones;
    float m_lodBias = 2;
    int m_maximumShaderLod = 600;
    bool m_softParticles = false, m_reflectionProbes = false;
};

}
