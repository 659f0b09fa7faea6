#pragma once
// A colour in four bytes, as pixels and vertices hold it.
#include "engine/core/Vectors.h"
#include <cstdint>

namespace engine {

struct Color32 {
    uint8_t r = 0, g = 0, b = 0, a = 255;
    constexpr Color32() = default;
    constexpr Color32(uint8_t r, uint8_t g, uint8_t b, uint8_t a = 255) : r(r), g(g), b(b), a(a) {}
    constexpr Color32(Color color) : r(ToByte(color.r)), g(ToByte(color.g)), b(ToByte(color.b)), a(ToByte(color.a)) {}
    constexpr operator Color() const { return {float(r) / 255, float(g) / 255, float(b) / 255, float(a) / 255}; }
    constexpr bool operator==(const Color32&) const = default;

private:
    static constexpr uint8_t ToByte(float value) { return uint8_t((value > 0 ? value < 1 ? value : 1 : 0) * 255 + 0.5f); }
};

}
