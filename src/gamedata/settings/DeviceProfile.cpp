#include "gamedata/settings/DeviceProfile.h"
#include "foundation/serialiser/DictSerialiser.h"

void DeviceProfile::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("quality", m_quality);
    serialiser.Serialise("pixel_lights", m_pixelLightCount);
    serialiser.Serialise("half_tex", m_halfSizedTextures);
    serialiser.Serialise("anisotropic", m_anisotropic);
    serialiser.Serialise("msaa", m_antiAliasing);
    serialiser.Serialise("soft_part", m_softParticles);
    serialiser.Serialise("refl_probes", m_reflectionProbes);
    serialiser.Serialise("shadow_qual", m_shadowQuality);
    serialiser.Serialise("shadow_res", m_shadowResolution);
    serialiser.Serialise("shadow_dist", m_shadowDistance);
    serialiser.Serialise("shadow_casc", m_shadowCascades);
    serialiser.Serialise("skin_weights", m_skinWeights);
    serialiser.Serialise("lod_bias", m_lodBias);
    serialiser.Serialise("car_lights", m_carLightVFX);
    serialiser.Serialise("ss_pload", m_allowScreenshotUpload);
    serialiser.Serialise("fixed_time_delta", m_fixedTimeDelta);
    serialiser.Serialise("dis_gos", m_disabledSceneObjects);
    serialiser.Serialise("env_lod", m_mainShaderLOD);
}

bool DeviceProfile::IsDisabledSceneObject(const std::string& id) const { return std::ranges::count(m_disabledSceneObjects, id); }

void DeviceProfile::ApplyTo(engine::Quality& quality) const
{
    quality.m_pixelLightCount = m_pixelLightCount;
    quality.m_textureLimit = m_halfSizedTextures;
    quality.m_anisotropic = m_anisotropic;
    quality.m_antiAliasing = int(m_antiAliasing);
    quality.m_softParticles = m_softParticles;
    quality.m_reflectionProbes = m_reflectionProbes;
    quality.m_shadowQuality = m_shadowQuality;
    quality.m_shadowResolution = m_shadowResolution;
    quality.m_shadowDistance = m_shadowDistance;
    quality.m_shadowCascades = m_shadowCascades;
    quality.m_skinWeights = m_skinWeights;
    quality.m_lodBias = m_lodBias;
    quality.m_maximumShaderLod = int(m_mainShaderLOD);
}
