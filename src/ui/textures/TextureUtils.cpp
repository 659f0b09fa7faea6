#include "ui/textures/TextureUtils.h"
#include "engine/picture/PackedPixels.h"
#include "engine/picture/Texture.h"
#include <cmath>
#include <cstring>
#include <map>

using engine::Color32, engine::ePackedPixels, engine::Pixels, engine::Texture;

// The header of such a file: 13 words, then as many further bytes as one of them says.
static constexpr size_t WORD = 4, HEADER_SIZE = 13, PIXEL_FORMAT = 2, HEIGHT = 6, WIDTH = 7, META_DATA_SIZE = 12;

static const std::map<uint32_t, ePackedPixels>& Formats() // by their numbers in files; others hold plain pixels
{
    using enum ePackedPixels;
    static const std::map<uint32_t, ePackedPixels> formats{{6, Etc1},        {7, Dxt1},      {11, Dxt5},          {17, Yuy2},
                                                           {22, Etc2Rgb},    {23, Etc2Rgba}, {24, Etc2RgbCutOut}, {25, EacR},
                                                           {26, EacRSigned}, {27, EacRg},    {28, EacRgSigned}};
    return formats;
}

std::shared_ptr<Texture> TextureUtils::CreateTextureFromPvrData(std::string_view bytes)
{
    constexpr uint32_t PVRTC_FORMATS = 4, LARGEST = 8192; // nobody unpacks those first ones here
    if (bytes.size() < HEADER_SIZE * WORD) return nullptr;
    const auto word = [&](size_t index) {
        uint32_t value;
        std::memcpy(&value, bytes.data() + index * WORD, WORD);
        return value;
    };
    const uint32_t format = word(PIXEL_FORMAT), width = word(WIDTH), height = word(HEIGHT);
    const size_t start = HEADER_SIZE * WORD + size_t(word(META_DATA_SIZE));
    if (format < PVRTC_FORMATS || width == 0 || height == 0 || width > LARGEST || height > LARGEST || start >= bytes.size()) return nullptr;
    const auto known = Formats().find(format);
    const std::span data(reinterpret_cast<const uint8_t*>(bytes.data()) + start, bytes.size() - start);
    Pixels pixels = engine::UnpackPixels(known == Formats().end() ? ePackedPixels::Rgba : known->second, int(width), int(height), data);
    return pixels.IsEmpty() ? nullptr : Texture::Create(std::move(pixels));
}

void TextureUtils::SetAlpha(Pixels& pixels, float alpha)
{
    constexpr float FULL = 255;
    for (Color32& color : pixels.m_colors) color.a = uint8_t(int(alpha * FULL));
}

Pixels TextureUtils::CropToSquare(const Pixels& pixels)
{
    const int side = std::min(pixels.m_width, pixels.m_height);
    return CropImage(pixels, side, side);
}

Pixels TextureUtils::CropImage(const Pixels& pixels, int width, int height)
{
    if (width == pixels.m_width && height == pixels.m_height) return pixels;
    Pixels cut(width, height);
    const int left = std::max((pixels.m_width - width) / 2, 0), bottom = std::max((pixels.m_height - height) / 2, 0);
    for (int y = 0; y < std::min(height, pixels.m_height); ++y)
        for (int x = 0; x < std::min(width, pixels.m_width); ++x) cut.At(x, y) = pixels.At(left + x, bottom + y);
    return cut;
}

void TextureUtils::Mirror(Pixels& pixels)
{
    for (int y = 0; y < pixels.m_height; ++y) std::reverse(&pixels.At(0, y), &pixels.At(0, y) + pixels.m_width);
}

void TextureUtils::Rotate180(Pixels& pixels) { std::ranges::reverse(pixels.m_colors); }

void TextureUtils::Flip(Pixels& pixels)
{
    Rotate180(pixels);
    Mirror(pixels);
}

void TextureUtils::Rotate90(Pixels& pixels)
{
    for (int y = 0; y < pixels.m_height; ++y)
        for (int x = 0; x < y; ++x) std::swap(pixels.At(x, y), pixels.At(y, x));
}

void TextureUtils::Rotate270(Pixels& pixels)
{
    Rotate180(pixels);
    Rotate90(pixels);
}

Pixels TextureUtils::ScaleWithPointSampling(const Pixels& pixels, int width, int height)
{
    Pixels scaled(width, height);
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) scaled.At(x, y) = pixels.At(x * pixels.m_width / width, y * pixels.m_height / height);
    return scaled;
}

static Color32 Blend(Color32 a, Color32 b, float t)
{
    const auto mix = [t](uint8_t from, uint8_t to) { return uint8_t(float(from) + (float(to) - float(from)) * t); };
    return {mix(a.r, b.r), mix(a.g, b.g), mix(a.b, b.b), mix(a.a, b.a)};
}

Pixels TextureUtils::ScaleWithBilinearSampling(const Pixels& pixels, int width, int height)
{
    Pixels scaled(width, height);
    const float stepX = float(pixels.m_width - 1) / float(width), stepY = float(pixels.m_height - 1) / float(height);
    for (int y = 0; y < height; ++y) {
        const int row = int(stepY * float(y)), above = std::min(row + 1, pixels.m_height - 1);
        for (int x = 0; x < width; ++x) {
            const int column = int(stepX * float(x)), next = std::min(column + 1, pixels.m_width - 1);
            const float alongX = stepX * float(x) - float(column);
            scaled.At(x, y) = Blend(Blend(pixels.At(column, row), pixels.At(next, row), alongX),
                                    Blend(pixels.At(column, above), pixels.At(next, above), alongX), stepY * float(y) - float(row));
        }
    }
    return scaled;
}
