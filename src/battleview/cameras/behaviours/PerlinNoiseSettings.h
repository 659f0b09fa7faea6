#pragma once
// How a camera trembles: layers of smooth noise, each with a size and a speed for every axis. Many cameras can share one.
//
//     <noise> <position x="0.02 1.5" y="0.03 2"/> <orientation z="0.4 0.5"/> <orientation z="0.1 3"/> </noise>
#include "engine/core/Asset.h"
#include "engine/core/Vectors.h"
#include <string>
#include <string_view>
#include <vector>

namespace ZT::CameraManager {

class PerlinNoiseSettings : public engine::Asset {
public:
    struct NoiseParams {
        float Amplitude = 0, Frequency = 0;
    };
    struct TransformNoiseParams {
        NoiseParams X, Y, Z;
        static const bool g_described;
    };
    using Layers = std::vector<TransformNoiseParams>;

    const Layers& PositionNoise() const { return m_position; }
    const Layers& OrientationNoise() const { return m_orientation; } // in degrees

private:
    static std::shared_ptr<PerlinNoiseSettings> FromFile(const std::string& file);
    Layers m_position, m_orientation;
    static const bool g_described, g_kind;
};
bool ReadText(std::string_view text, PerlinNoiseSettings::NoiseParams& value);

}
