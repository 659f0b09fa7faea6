#include "engine/picture/PackedPixels.h"

namespace engine {

using Block = std::array<Color32, 16>; // row by row

static uint8_t Byte(int value) { return uint8_t(std::clamp(value, 0, 255)); }
static Color32 Shifted(Color32 color, int by) { return {Byte(color.r + by), Byte(color.g + by), Byte(color.b + by), color.a}; }

static uint64_t BigEndian(const uint8_t* bytes)
{
    uint64_t value = 0;
    for (int i = 0; i < 8; ++i) value = value << 8 | bytes[i];
    return value;
}

static uint64_t LittleEndian(const uint8_t* bytes, int count)
{
    uint64_t value = 0;
    for (int i = count; i-- > 0;) value = value << 8 | bytes[i];
    return value;
}

static void UnpackDxtColors(const uint8_t* bytes, Block& block, bool mayCutOut)
{
    const auto first = int(LittleEndian(bytes, 2)), second = int(LittleEndian(bytes + 2, 2));
    const auto expand = [](int color) {
        const int r = color >> 11, g = color >> 5 & 63, b = color & 31;
        return Color32(uint8_t(r << 3 | r >> 2), uint8_t(g << 2 | g >> 4), uint8_t(b << 3 | b >> 2));
    };
    const Color32 a = expand(first), b = expand(second);
    const auto mix = [&](int of, int shareA, int shareB) {
        const auto channel = [&](int x, int y) { return uint8_t((x * shareA + y * shareB) / of); };
        return Color32(channel(a.r, b.r), channel(a.g, b.g), channel(a.b, b.b));
    };
    const bool hasHole = mayCutOut && first <= second;
    const Color32 colors[] = {a, b, hasHole ? mix(2, 1, 1) : mix(3, 2, 1), hasHole ? Color32(0, 0, 0, 0) : mix(3, 1, 2)};
    const uint64_t choices = LittleEndian(bytes + 4, 4);
    for (int i = 0; i < 16; ++i) block[size_t(i)] = colors[choices >> (i * 2) & 3];
}

static void UnpackDxtAlpha(const uint8_t* bytes, Block& block)
{
    const int a = bytes[0], b = bytes[1];
    const uint64_t choices = LittleEndian(bytes + 2, 6);
    for (int i = 0; i < 16; ++i) {
        const int choice = int(choices >> (i * 3) & 7);
        int alpha = choice == 0 ? a : b;
        if (choice > 1 && a > b)
            alpha = (a * (8 - choice) + b * (choice - 1)) / 7;
        else if (choice > 5)
            alpha = choice == 6 ? 0 : 255;
        else if (choice > 1)
            alpha = (a * (6 - choice) + b * (choice - 1)) / 5;
        block[size_t(i)].a = uint8_t(alpha);
    }
}

// Blocks of the ETC family run column by column, and their two bits for each pixel lie in two halves.
class EtcBlock {
public:
    EtcBlock(const uint8_t* bytes, bool isSecond, bool mayCutOut) : m_bits(BigEndian(bytes)), m_isSolid(!mayCutOut || Bits(33, 1))
    {
        Unpack(isSecond, mayCutOut);
    }
    const Block& Pixels() const { return m_pixels; }

private:
    void Unpack(bool isSecond, bool mayCutOut)
    {
        const bool isDifferential = mayCutOut || Bits(33, 1);
        if (!isDifferential) return Halves(Wide4(60, 52, 44), Wide4(56, 48, 40));
        const int r = Bits(59, 5), g = Bits(51, 5), b = Bits(43, 5);
        const int r2 = r + Signed3(56), g2 = g + Signed3(48), b2 = b + Signed3(40);
        const auto leaves = [](int value) { return value < 0 || value > 31; };
        if (isSecond && leaves(r2)) return FarApart();
        if (isSecond && leaves(g2)) return CloseTogether();
        if (isSecond && leaves(b2)) return Plane();
        Halves(Wide5(r, g, b), Wide5(r2, g2, b2));
    }
    int Bits(int from, int count) const { return int(m_bits >> from & ((1u << count) - 1)); }
    int Signed3(int from) const { return Bits(from, 3) < 4 ? Bits(from, 3) : Bits(from, 3) - 8; }
    int Choice(int x, int y) const { return Bits(x * 4 + y + 16, 1) << 1 | Bits(x * 4 + y, 1); }
    static Color32 Wide5(int r, int g, int b)
    {
        const auto wide = [](int value) { return uint8_t((value & 31) << 3 | (value & 31) >> 2); };
        return {wide(r), wide(g), wide(b)};
    }
    Color32 Wide4(int r, int g, int b) const { return {uint8_t(Bits(r, 4) * 17), uint8_t(Bits(g, 4) * 17), uint8_t(Bits(b, 4) * 17)}; }
    Color32& At(int x, int y) { return m_pixels[size_t(y * 4 + x)]; }
    bool IsHole(int choice) const { return !m_isSolid && choice == 2; }

    void Halves(Color32 first, Color32 second)
    {
        static constexpr int STEPS[8][2] = {{2, 8}, {5, 17}, {9, 29}, {13, 42}, {18, 60}, {24, 80}, {33, 106}, {47, 183}};
        const bool isFlipped = Bits(32, 1);
        for (int x = 0; x < 4; ++x)
            for (int y = 0; y < 4; ++y) {
                const bool isSecond = (isFlipped ? y : x) >= 2;
                const int* steps = STEPS[Bits(isSecond ? 34 : 37, 3)];
                const int choice = Choice(x, y), step = choice & 1 ? steps[1] : m_isSolid ? steps[0] : 0;
                At(x, y) = IsHole(choice) ? Color32(0, 0, 0, 0) : Shifted(isSecond ? second : first, choice & 2 ? -step : step);
            }
    }
    void Fill(const Color32 (&colors)[4])
    {
        for (int x = 0; x < 4; ++x)
            for (int y = 0; y < 4; ++y) At(x, y) = IsHole(Choice(x, y)) ? Color32(0, 0, 0, 0) : colors[Choice(x, y)];
    }
    static constexpr int DISTANCES[] = {3, 6, 11, 16, 23, 32, 41, 64};

    void FarApart()
    {
        const int r = Bits(59, 2) << 2 | Bits(56, 2);
        const Color32 first(uint8_t(r * 17), uint8_t(Bits(52, 4) * 17), uint8_t(Bits(48, 4) * 17)), second = Wide4(44, 40, 36);
        const int distance = DISTANCES[Bits(34, 2) << 1 | Bits(32, 1)];
        Fill({first, Shifted(second, distance), second, Shifted(second, -distance)});
    }
    void CloseTogether()
    {
        const int r = Bits(59, 4), g = Bits(56, 3) << 1 | Bits(52, 1), b = Bits(51, 1) << 3 | Bits(47, 3);
        const int r2 = Bits(43, 4), g2 = Bits(39, 4), b2 = Bits(35, 4);
        const bool isLarger = (r << 8 | g << 4 | b) >= (r2 << 8 | g2 << 4 | b2);
        const int distance = DISTANCES[Bits(34, 1) << 2 | Bits(32, 1) << 1 | int(isLarger)];
        const auto color = [](int x, int y, int z) { return Color32(uint8_t(x * 17), uint8_t(y * 17), uint8_t(z * 17)); };
        const Color32 first = color(r, g, b), second = color(r2, g2, b2);
        Fill({Shifted(first, distance), Shifted(first, -distance), Shifted(second, distance), Shifted(second, -distance)});
    }
    void Plane()
    {
        const auto wide6 = [](int value) { return value << 2 | value >> 4; };
        const auto wide7 = [](int value) { return value << 1 | value >> 6; };
        const int origin[] = {wide6(Bits(57, 6)), wide7(Bits(56, 1) << 6 | Bits(49, 6)),
                              wide6(Bits(48, 1) << 5 | Bits(43, 2) << 3 | Bits(39, 3))};
        const int across[] = {wide6(Bits(34, 5) << 1 | Bits(32, 1)), wide7(Bits(25, 7)), wide6(Bits(19, 6))};
        const int down[] = {wide6(Bits(13, 6)), wide7(Bits(6, 7)), wide6(Bits(0, 6))};
        for (int x = 0; x < 4; ++x)
            for (int y = 0; y < 4; ++y) {
                const auto channel = [&](int i) {
                    return Byte((x * (across[i] - origin[i]) + y * (down[i] - origin[i]) + 4 * origin[i] + 2) >> 2);
                };
                At(x, y) = {channel(0), channel(1), channel(2)};
            }
    }

    const uint64_t m_bits;
    const bool m_isSolid;
    Block m_pixels;
};

// One channel of 8 bits for each pixel.
static void UnpackEac(const uint8_t* bytes, Block& block, uint8_t Color32::* channel, bool isSigned)
{
    static constexpr int8_t STEPS[16][8] = {
        {-3, -6, -9, -15, 2, 5, 8, 14}, {-3, -7, -10, -13, 2, 6, 9, 12}, {-2, -5, -8, -13, 1, 4, 7, 12}, {-2, -4, -6, -13, 1, 3, 5, 12},
        {-3, -6, -8, -12, 2, 5, 7, 11}, {-3, -7, -9, -11, 2, 6, 8, 10},  {-4, -7, -8, -11, 3, 6, 7, 10}, {-3, -5, -8, -11, 2, 4, 7, 10},
        {-2, -6, -8, -10, 1, 5, 7, 9},  {-2, -5, -8, -10, 1, 4, 7, 9},   {-2, -4, -8, -10, 1, 3, 7, 9},  {-2, -5, -7, -10, 1, 4, 6, 9},
        {-3, -4, -7, -10, 2, 3, 6, 9},  {-1, -2, -3, -10, 0, 1, 2, 9},   {-4, -6, -8, -9, 3, 5, 7, 8},   {-3, -5, -7, -9, 2, 4, 6, 8}};
    const uint64_t bits = BigEndian(bytes);
    const int base = isSigned ? int8_t(bytes[0]) + 128 : bytes[0], times = bytes[1] >> 4;
    for (int i = 0; i < 16; ++i)
        block[size_t(i % 4 * 4 + i / 4)].*channel = Byte(base + times * STEPS[bytes[1] & 15][bits >> (45 - i * 3) & 7]);
}

static Block UnpackBlock(ePackedPixels format, const uint8_t* bytes)
{
    Block block;
    block.fill({0, 0, 0, 255});
    switch (format) {
    case ePackedPixels::Dxt1: UnpackDxtColors(bytes, block, true); break;
    case ePackedPixels::Dxt5:
        UnpackDxtColors(bytes + 8, block, false);
        UnpackDxtAlpha(bytes, block);
        break;
    case ePackedPixels::Etc1: return EtcBlock(bytes, false, false).Pixels();
    case ePackedPixels::Etc2Rgb: return EtcBlock(bytes, true, false).Pixels();
    case ePackedPixels::Etc2RgbCutOut: return EtcBlock(bytes, true, true).Pixels();
    case ePackedPixels::Etc2Rgba:
        block = EtcBlock(bytes + 8, true, false).Pixels();
        UnpackEac(bytes, block, &Color32::a, false);
        break;
    case ePackedPixels::EacRg:
    case ePackedPixels::EacRgSigned: UnpackEac(bytes + 8, block, &Color32::g, format == ePackedPixels::EacRgSigned); [[fallthrough]];
    case ePackedPixels::EacR:
    case ePackedPixels::EacRSigned:
        UnpackEac(bytes, block, &Color32::r, format == ePackedPixels::EacRSigned || format == ePackedPixels::EacRgSigned);
        break;
    case ePackedPixels::Rgba:
    case ePackedPixels::Yuy2:
    case ePackedPixels::Pvrtc2:
    case ePackedPixels::Pvrtc4: break;
    }
    return block;
}

static size_t BlockBytes(ePackedPixels format)
{
    const bool isLarge = format == ePackedPixels::Dxt5 || format == ePackedPixels::Etc2Rgba || format == ePackedPixels::EacRg ||
                         format == ePackedPixels::EacRgSigned;
    return isLarge ? 16 : 8;
}

// Two neighbours have a brightness each and share their colour.
static void UnpackYuy2(std::span<const uint8_t> bytes, Pixels& pixels)
{
    for (size_t i = 0; i < pixels.m_colors.size(); ++i) {
        const uint8_t* pair = &bytes[i / 2 * 4];
        const float y = 1.164f * float(pair[i % 2 * 2] - 16), u = float(pair[1] - 128), v = float(pair[3] - 128);
        pixels.m_colors[i] = {Byte(int(y + 1.596f * v)), Byte(int(y - 0.391f * u - 0.813f * v)), Byte(int(y + 2.018f * u))};
    }
}

Pixels UnpackPixels(ePackedPixels format, int width, int height, std::span<const uint8_t> bytes)
{
    if (width < 1 || height < 1) return {};
    if (format == ePackedPixels::Pvrtc2 || format == ePackedPixels::Pvrtc4)
        return UnpackPvrtc(format == ePackedPixels::Pvrtc2 ? 2 : 4, width, height, bytes);
    const size_t count = size_t(width) * size_t(height), across = size_t(width + 3) / 4, up = size_t(height + 3) / 4;
    const bool isPlain = format == ePackedPixels::Rgba, isYuy2 = format == ePackedPixels::Yuy2;
    const size_t needed = isPlain ? count * 4 : isYuy2 ? (count + 1) / 2 * 4 : across * up * BlockBytes(format);
    if (bytes.size() < needed) return {};
    Pixels pixels(width, height);
    if (isPlain)
        std::memcpy(pixels.m_colors.data(), bytes.data(), needed);
    else if (isYuy2)
        UnpackYuy2(bytes, pixels);
    if (isPlain || isYuy2) return pixels;
    for (size_t i = 0; i < across * up; ++i) {
        const Block block = UnpackBlock(format, &bytes[i * BlockBytes(format)]);
        const int left = int(i % across) * 4, bottom = int(i / across) * 4;
        for (int y = 0; y < std::min(4, height - bottom); ++y)
            for (int x = 0; x < std::min(4, width - left); ++x) pixels.At(left + x, bottom + y) = block[size_t(y * 4 + x)];
    }
    return pixels;
}

}
