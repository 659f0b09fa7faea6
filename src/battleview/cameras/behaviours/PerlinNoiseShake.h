#pragma once
// Makes a camera tremble: a hand, an engine, a rough road.
#include "battleview/cameras/behaviours/PerlinNoiseSettings.h"
#include "battleview/cameras/ICameraBehaviour.h"
#include "engine/core/Component.h"

namespace ZT::CameraManager {

class PerlinNoiseShake : public engine::Component, public ICameraBehaviour {
public:
    float m_amplitude = 1, m_frequency = 1;
    void SetScale(int paramIndex, float amplitudeScale, float frequencyScale); // of one layer

    void CameraActivated(VirtualCamera& camera) override;
    void UpdateCameraBehaviour(VirtualCamera& camera, float seconds) override;

private:
    struct Layer {
        float m_amplitudeScale = 1, m_frequencyScale = 1, m_time = 0;
    };
    engine::Vector3 GetCombinedFilterResults(const PerlinNoiseSettings::Layers& layers) const;
    std::shared_ptr<const PerlinNoiseSettings> m_settings; // none: it is still
    std::vector<Layer> m_layers;
    engine::Vector3 m_noiseOffsets; // so that no two trembles are alike
    static const bool g_described;
};

}
