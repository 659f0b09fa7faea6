#pragma once
// What is done with pictures beside drawing them: reading files for graphics cards, cutting, turning, resizing.
#include "engine/picture/Pixels.h"
#include <memory>
#include <string>
#include <string_view>

namespace engine {
class Texture;
}

class TextureUtils {
public:
    using Pixels = engine::Pixels;
    static std::shared_ptr<engine::Texture> CreateTextureFromPvrData(std::string_view bytes); // none when they make no sense
    static void SetAlpha(Pixels& pixels, float alpha);                                        // 0 to 1, of every pixel
    static Pixels CropToSquare(const Pixels& pixels);                                         // its middle
    static Pixels CropImage(const Pixels& pixels, int width, int height);                     // likewise; what it lacks stays clear
    static void Mirror(Pixels& pixels);                                                       // left to right
    static void Rotate180(Pixels& pixels);
    static void Flip(Pixels& pixels);     // upside down
    static void Rotate90(Pixels& pixels); // a square one: columns become rows
    static void Rotate270(Pixels& pixels);
    static Pixels ScaleWithPointSampling(const Pixels& pixels, int width, int height);
    static Pixels ScaleWithBilinearSampling(const Pixels& pixels, int width, int height);
};
