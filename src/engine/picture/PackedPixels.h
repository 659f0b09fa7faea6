#pragma once
// Unpacks the formats in which pictures for graphics cards are stored. Most pack blocks of 4 by 4 pixels.
#include "engine/picture/Pixels.h"

namespace engine {

enum class ePackedPixels : uint8_t {
    Rgba,
    Dxt1,
    Dxt5,
    Etc1,
    Etc2Rgb,
    Etc2Rgba,
    Etc2RgbCutOut,
    EacR,
    EacRSigned,
    EacRg,
    EacRgSigned,
    Yuy2,
    Pvrtc2, // bits for each pixel, with or without transparency
    Pvrtc4
};

// The first row of the data is the picture's lowest. Empty when there are too few bytes; what follows, smaller copies, is left aside.
Pixels UnpackPixels(ePackedPixels format, int width, int height, std::span<const uint8_t> bytes);
Pixels UnpackPvrtc(int bitsForEach, int width, int height, std::span<const uint8_t> bytes); // sides are powers of two

}
