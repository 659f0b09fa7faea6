#include "battleview/cameras/behaviours/PerlinNoiseShake.h"
#include "battleview/cameras/VirtualCamera.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "foundation/maths/MathUtils.h"

using engine::Vector3;

namespace ZT::CameraManager {

static constexpr float FARTHEST = 10000; // in the noise

void PerlinNoiseShake::SetScale(int paramIndex, float amplitudeScale, float frequencyScale)
{
    Layer& layer = m_layers.at(size_t(paramIndex));
    layer.m_amplitudeScale = amplitudeScale;
    layer.m_frequencyScale = frequencyScale;
}

void PerlinNoiseShake::CameraActivated(VirtualCamera&)
{
    engine::Random& random = engine::World::Current().GetRandom();
    const auto draw = [&] { return random.Range(-FARTHEST, FARTHEST); };
    m_noiseOffsets.x = draw();
    m_noiseOffsets.y = draw();
    m_noiseOffsets.z = draw();
    if (m_settings) m_layers.resize(std::max({m_layers.size(), m_settings->PositionNoise().size(), m_settings->OrientationNoise().size()}));
}

void PerlinNoiseShake::UpdateCameraBehaviour(VirtualCamera& camera, float seconds)
{
    for (Layer& layer : m_layers) layer.m_time += layer.m_frequencyScale * seconds * m_frequency;
    if (!m_settings) return;
    camera.PositionOffset += camera.Rotation() * GetCombinedFilterResults(m_settings->PositionNoise()) * m_amplitude;
    camera.RotationOffset =
        camera.RotationOffset * engine::Quaternion::Euler(GetCombinedFilterResults(m_settings->OrientationNoise()) * m_amplitude);
}

Vector3 PerlinNoiseShake::GetCombinedFilterResults(const PerlinNoiseSettings::Layers& layers) const
{
    Vector3 sum;
    for (size_t i = 0; i < layers.size(); ++i) {
        const auto noise = [time = m_layers[i].m_time](const PerlinNoiseSettings::NoiseParams& axis, float offset) {
            return axis.Amplitude * (MathUtils::PerlinNoise(axis.Frequency * time + offset, 0) - 0.5f);
        };
        sum += Vector3(noise(layers[i].X, m_noiseOffsets.x), noise(layers[i].Y, m_noiseOffsets.y), noise(layers[i].Z, m_noiseOffsets.z)) *
               m_layers[i].m_amplitudeScale;
    }
    return sum;
}

const bool PerlinNoiseShake::g_described = engine::Describe<PerlinNoiseShake>("ZT.CameraManager.PerlinNoiseShake")
                                               .Set<&PerlinNoiseShake::m_settings>("settings")
                                               .Set<&PerlinNoiseShake::m_amplitude>("amplitude")
                                               .Set<&PerlinNoiseShake::m_frequency>("frequency");

}
