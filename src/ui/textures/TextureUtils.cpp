/*
 * Unpacks graphics card files into plain pixels and works on such pixels on the processor. A
 * file's header gives the format, size and start of the data, and what UnpackPixels makes of them
 * becomes a Texture. Cutting and scaling return new Pixels, while turning and SetAlpha change the
 * ones they are given. The scaling functions share their rows among threads through ForEachRow and
 * wait for them; their Texture forms put the result back into the same texture and then call back.
 */
#include "ui/textures/TextureUtils.h"
#include "engine/picture/Texture.h"
#include "engine/storage/Files.h"
#include <cmath>
#include <cstring>
#include <map>
#include <thread>

using engine::Color32, engine::ePackedPixels, engine::Pixels, engine::Texture;

// The header of such a file: 13 words, then as many further bytes as one of them says.
static constexpr size_t WORD = 4, HEADER_SIZE = 13, PIXEL_FORMAT = 2, HEIGHT = 6, WIDTH = 7, META_DATA_SIZE = 12;

// Numbers 0 and 1 lead to the same unpacking, as do 2 and 3. The map is built at the first call
// and not changed afterwards. A number that isn't in it is no error: the caller then takes the
// data as Rgba.
static const std::map<uint32_t, ePackedPixels>& Formats() // by their numbers in files; others hold plain pixels
{
    using enum ePackedPixels;
    static const std::map<uint32_t, ePackedPixels> formats{
        {0, Pvrtc2},   {1, Pvrtc2},    {2, Pvrtc4},         {3, Pvrtc4}, {6, Etc1},        {7, Dxt1},   {11, Dxt5},       {17, Yuy2},
        {22, Etc2Rgb}, {23, Etc2Rgba}, {24, Etc2RgbCutOut}, {25, EacR},  {26, EacRSigned}, {27, EacRg}, {28, EacRgSigned}};
    return formats;
}

std::shared_ptr<Texture> TextureUtils::CreateTextureFromPvrData(std::string_view bytes)
{
    constexpr uint32_t LARGEST = 8192;
    // This must come before the first use of word, which reads without checking: 13 words of 4
    // bytes make 52 bytes.
    if (bytes.size() < HEADER_SIZE * WORD) return nullptr;
    const auto word = [&](size_t index) {
        uint32_t value;
        // Copied rather than read through a cast pointer, since the bytes may lie at an address
        // that isn't aligned for a uint32_t.
        std::memcpy(&value, bytes.data() + index * WORD, WORD);
        return value;
    };
    const uint32_t format = word(PIXEL_FORMAT), width = word(WIDTH), height = word(HEIGHT);
    // Pixels begin after the header and its further bytes: with 16 of those, at 52 + 16 = 68.
    const size_t start = HEADER_SIZE * WORD + size_t(word(META_DATA_SIZE));
    // A start at or past the end has to be turned away here, because bytes.size() - start below is
    // unsigned and would wrap round to a huge length. The limit on both sides also keeps a damaged
    // header from asking for an enormous picture.
    if (width == 0 || height == 0 || width > LARGEST || height > LARGEST || start >= bytes.size()) return nullptr;
    const auto known = Formats().find(format);
    const std::span data(reinterpret_cast<const uint8_t*>(bytes.data()) + start, bytes.size() - start);
    Pixels pixels = engine::UnpackPixels(known == Formats().end() ? ePackedPixels::Rgba : known->second, int(width), int(height), data);
    return pixels.IsEmpty() ? nullptr : Texture::Create(std::move(pixels));
}

int TextureUtils::EstimateMemorySize(const std::shared_ptr<Texture>& texture)
{
    // Counts 4 bytes a pixel whatever file the texture came from, as its pixels were unpacked: 256
    // x 256 gives 262144.
    return texture ? EstimateMemorySize(texture->Width(), texture->Height(), ePackedPixels::Rgba, false) : 0;
}

int TextureUtils::EstimateMemorySize(int width, int height, ePackedPixels format, bool hasSmallerCopies)
{
    using enum ePackedPixels;
    // Each smaller copy has a quarter of the pixels of the one before, and 1 + 1/4 + 1/16 and so
    // on comes to 4/3.
    constexpr float WITH_COPIES = 1.3333334f;
    const float pixels = float(width) * float(height) * (hasSmallerCopies ? WITH_COPIES : 1);
    switch (format) {
    // 16 bytes for a block of 4 x 4 pixels, so one byte a pixel.
    case EacRg:
    case EacRgSigned:
    case Etc2Rgba: return int(pixels);
    // Half a byte a pixel: 256 x 256 in Etc1 with smaller copies is 65536 * 1.3333334 * 0.5, cut
    // to 43690.
    case Dxt1:
    case Pvrtc4:
    case Etc1:
    case EacR:
    case EacRSigned:
    case Etc2Rgb:
    case Etc2RgbCutOut: return int(pixels * 0.5f);
    case Dxt5: return int(pixels / 1.5f);
    case Pvrtc2: return int(pixels * 0.25f);
    case Rgba:
    case Yuy2: break;
    }
    return int(pixels * 4);
}

void TextureUtils::WriteToDisk(const std::string& fileName, const Texture& texture)
{
    const Pixels& pixels = texture.GetPixels();
    // The ending is compared exactly, capitals included, so "a.JPG" is written as PNG. JPEG keeps
    // no alpha.
    const std::vector<uint8_t> bytes = fileName.ends_with(".jpg") ? pixels.ToJpeg() : pixels.ToPng();
    engine::WriteFile(fileName, {reinterpret_cast<const char*>(bytes.data()), bytes.size()});
}

std::shared_ptr<Texture> TextureUtils::CreateTexture(int width, int height, engine::Color color)
{
    return Texture::Create(width, height, Color32(color));
}

std::shared_ptr<Texture> TextureUtils::ToTexture2D(const Texture& target)
{
    Pixels pixels = target.GetPixels();
    SetAlpha(pixels, 1);
    return Texture::Create(std::move(pixels));
}

// With t outside 0 to 1 it goes on past the ends: 0.2 to 0.6 at 1.5 gives 0.8.
engine::Color TextureUtils::ColorLerpUnclamped(engine::Color a, engine::Color b, float t)
{
    return {a.r + (b.r - a.r) * t, a.g + (b.g - a.g) * t, a.b + (b.b - a.b) * t, a.a + (b.a - a.a) * t};
}

void TextureUtils::SetAlpha(Pixels& pixels, float alpha)
{
    constexpr float FULL = 255;
    // The fraction is cut off, so 0.5 becomes 127.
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
    // Cutting 4 x 4 out of 10 x 6 starts at column 3 and row 1. Where the cut is larger than the
    // picture the offset is held at 0, and the loops stop at the smaller of both sizes so that
    // neither is left.
    const int left = std::max((pixels.m_width - width) / 2, 0), bottom = std::max((pixels.m_height - height) / 2, 0);
    for (int y = 0; y < std::min(height, pixels.m_height); ++y)
        for (int x = 0; x < std::min(width, pixels.m_width); ++x) cut.At(x, y) = pixels.At(left + x, bottom + y);
    return cut;
}

void TextureUtils::Mirror(Pixels& pixels)
{
    // Relies on the pixels of a row lying one after another in memory.
    for (int y = 0; y < pixels.m_height; ++y) std::reverse(&pixels.At(0, y), &pixels.At(0, y) + pixels.m_width);
}

// Reversing the whole list turns rows and columns at once: in a 3 x 2 picture, (0, 0) trades
// places with (2, 1).
void TextureUtils::Rotate180(Pixels& pixels) { std::ranges::reverse(pixels.m_colors); }

void TextureUtils::Flip(Pixels& pixels)
{
    // The half turn reverses both directions and Mirror then restores left and right, so (x, y)
    // ends at (x, height - 1 - y).
    Rotate180(pixels);
    Mirror(pixels);
}

void TextureUtils::Rotate90(Pixels& pixels)
{
    // x stops short of y so that each pair is swapped once; a full loop would swap it back. Both
    // orders of the indexes must exist, hence the square.
    for (int y = 0; y < pixels.m_height; ++y)
        for (int x = 0; x < y; ++x) std::swap(pixels.At(x, y), pixels.At(y, x));
}

void TextureUtils::Rotate270(Pixels& pixels)
{
    Rotate180(pixels);
    Rotate90(pixels);
}

// Shares the rows among the processors.
template <class F> static void ForEachRow(int height, F work)
{
    // hardware_concurrency may return 0, so at least one slice is made, and no more than there are
    // rows.
    const int count = std::clamp(int(std::thread::hardware_concurrency()), 1, std::max(height, 1)), rows = height / count;
    const auto slice = [&](int from, int to) {
        for (int y = from; y < to; ++y) work(y);
    };
    // These threads join when the vector goes out of scope, so work and what it refers to outlive
    // them. It must not write to anything that rows share.
    std::vector<std::jthread> others;
    for (int i = 0; i + 1 < count; ++i) others.emplace_back(slice, i * rows, (i + 1) * rows);
    // The calling thread takes the last slice with the remainder: 10 rows in 4 slices go as 2, 2,
    // 2 and 4.
    slice((count - 1) * rows, height);
}

Pixels TextureUtils::ScaleWithPointSampling(const Pixels& pixels, int width, int height)
{
    Pixels scaled(width, height);
    ForEachRow(height, [&](int y) {
        // Multiplying before dividing keeps the whole numbers exact and below the source size:
        // from 4 columns to 2, it takes 0 and 2.
        for (int x = 0; x < width; ++x) scaled.At(x, y) = pixels.At(x * pixels.m_width / width, y * pixels.m_height / height);
    });
    return scaled;
}

void TextureUtils::ScaleWithPointSampling(const std::shared_ptr<Texture>& texture, int width, int height, const ScaleCallback& callback)
{
    // The texture must exist. The callback runs before this returns.
    texture->SetPixels(ScaleWithPointSampling(texture->GetPixels(), width, height));
    callback(texture);
}

void TextureUtils::ScaleWithBilinearSampling(const std::shared_ptr<Texture>& texture, int width, int height, const ScaleCallback& callback)
{
    texture->SetPixels(ScaleWithBilinearSampling(texture->GetPixels(), width, height));
    callback(texture);
}

static Color32 Blend(Color32 a, Color32 b, float t)
{
    // Floats let the difference be negative; the result is cut, so 10 to 15 at 0.5 gives 12.
    const auto mix = [t](uint8_t from, uint8_t to) { return uint8_t(float(from) + (float(to) - float(from)) * t); };
    return {mix(a.r, b.r), mix(a.g, b.g), mix(a.b, b.b), mix(a.a, b.a)};
}

Pixels TextureUtils::ScaleWithBilinearSampling(const Pixels& pixels, int width, int height)
{
    Pixels scaled(width, height);
    // From 4 columns to 8 the step is 3 / 8 = 0.375, so x = 5 falls on 1.875: column 1 blended
    // with column 2 at 0.875.
    const float stepX = float(pixels.m_width - 1) / float(width), stepY = float(pixels.m_height - 1) / float(height);
    ForEachRow(height, [&](int y) {
        // The limit matters for a source one row high, where there is no row above to blend with.
        const int row = int(stepY * float(y)), above = std::min(row + 1, pixels.m_height - 1);
        for (int x = 0; x < width; ++x) {
            const int column = int(stepX * float(x)), next = std::min(column + 1, pixels.m_width - 1);
            const float alongX = stepX * float(x) - float(column);
            scaled.At(x, y) = Blend(Blend(pixels.At(column, row), pixels.At(next, row), alongX),
                                    Blend(pixels.At(column, above), pixels.At(next, above), alongX), stepY * float(y) - float(row));
        }
    });
    return scaled;
}
