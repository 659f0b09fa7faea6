#pragma once
// What is done with pictures beside drawing them: reading files for graphics cards, cutting, turning, resizing.
#include "engine/core/Event.h"
#include "engine/picture/PackedPixels.h"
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
    static int EstimateMemorySize(const std::shared_ptr<engine::Texture>& texture);           // bytes; 0 for none
    static int EstimateMemorySize(int width, int height, engine::ePackedPixels format, bool hasSmallerCopies);
    static void WriteToDisk(const std::string& fileName, const engine::Texture& texture); // as JPEG for ".jpg", else as PNG
    static std::shared_ptr<engine::Texture> CreateTexture(int width, int height, engine::Color color);
    static std::shared_ptr<engine::Texture> ToTexture2D(const engine::Texture& target); // a copy of what a camera drew, without holes
    static engine::Color ColorLerpUnclamped(engine::Color a, engine::Color b, float t);
    static void SetAlpha(Pixels& pixels, float alpha);                    // 0 to 1, of every pixel
    static Pixels CropToSquare(const Pixels& pixels);                     // its middle
    static Pixels CropImage(const Pixels& pixels, int width, int height); // likewise; what it lacks stays clear
    static void Mirror(Pixels& pixels);                                   // left to right
    static void Rotate180(Pixels& pixels);
    static void Flip(Pixels& pixels);     // upside down
    static void Rotate90(Pixels& pixels); // a square one: columns become rows
    static void Rotate270(Pixels& pixels);
    // On all processors
    static Pixels ScaleWithPointSampling(const Pixels& pixels, int width, int height);
    static Pixels ScaleWithBilinearSampling(const Pixels& pixels, int width, int height);
    using ScaleCallback = engine::Action<const std::shared_ptr<engine::Texture>&>;
    static void ScaleWithPointSampling(const std::shared_ptr<engine::Texture>& texture, int width, int height,
                                       const ScaleCallback& callback);
    static void ScaleWithBilinearSampling(const std::shared_ptr<engine::Texture>& texture, int width, int height,
                                          const ScaleCallback& callback);
};
