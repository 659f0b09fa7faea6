// The PVRTC family: the picture is a mixture of two small ones that are drawn large and soft. A word of 8 bytes holds one pixel of each, and
// for all pixels that it covers how much of the second one they have.
#include "engine/picture/PackedPixels.h"
#include <array>
#include <bit>
#include <cstring>

namespace engine {

class PvrtcPicture {
public:
    PvrtcPicture(int bitsForEach, int width, int height, std::span<const uint8_t> bytes)
        : m_wordWidth(bitsForEach == 2 ? 8 : 4), m_across(width / m_wordWidth), m_up(height / WORD_HEIGHT), m_width(width),
          m_height(height), m_words(size_t(m_across * m_up)), m_shares(size_t(width * height))
    {
        for (int y = 0; y < m_up; ++y)
            for (int x = 0; x < m_across; ++x) {
                Word& word = m_words[size_t(y * m_across + x)];
                std::memcpy(&word, &bytes[PlaceOf(x, y) * sizeof(Word)], sizeof(Word));
                ReadShares(word, x * m_wordWidth, y * WORD_HEIGHT);
            }
        for (int y = 0; y < m_up; ++y)
            for (int x = 0; x < m_across; ++x) FillShares(x, y);
    }
    Pixels Unpack() const
    {
        Pixels pixels(m_width, m_height);
        for (int y = 0; y < m_height; ++y)
            for (int x = 0; x < m_width; ++x) pixels.At(x, y) = ColorAt(x, y);
        return pixels;
    }

private:
    static constexpr int WORD_HEIGHT = 4;
    static constexpr uint8_t HOLE = 16; // with a share of 4: half of each colour, and nothing to be seen
    struct Word {
        uint32_t m_shares, m_colors;
    };
    using Channels = std::array<int, 4>; // 5 bits, the last one 4

    // Words lie in the order of a curve that keeps neighbours together.
    size_t PlaceOf(int x, int y) const
    {
        const int bits = std::countr_zero(unsigned(std::min(m_across, m_up)));
        size_t place = 0;
        for (int bit = 0; bit < bits; ++bit) place |= size_t(y >> bit & 1) << (2 * bit) | size_t(x >> bit & 1) << (2 * bit + 1);
        return place | size_t((m_across > m_up ? x : y) >> bits) << (2 * bits);
    }

    uint8_t& Share(int x, int y) { return m_shares[size_t((y & (m_height - 1)) * m_width + (x & (m_width - 1)))]; }
    int Share(int x, int y) const { return m_shares[size_t((y & (m_height - 1)) * m_width + (x & (m_width - 1)))]; }

    void ReadShares(const Word& word, int left, int bottom)
    {
        static constexpr uint8_t SMOOTH[] = {0, 3, 5, 8}, WITH_HOLES[] = {0, 4, 4 | HOLE, 8};
        const bool isSpecial = word.m_colors & 1;
        uint32_t bits = word.m_shares;
        if (m_wordWidth == 8 && isSpecial) { // every second pixel; the lowest bits of two of them say how the others are found
            if (bits & 1) bits = (bits & ~(1u << 20)) | (bits >> 21 & 1) << 20;
            bits = (bits & ~1u) | (bits >> 1 & 1);
        }
        for (int y = 0; y < WORD_HEIGHT; ++y)
            for (int x = 0; x < m_wordWidth; ++x) {
                if (m_wordWidth == 4) {
                    Share(left + x, bottom + y) = (isSpecial ? WITH_HOLES : SMOOTH)[bits & 3];
                    bits >>= 2;
                } else if (!isSpecial) {
                    Share(left + x, bottom + y) = bits & 1 ? 8 : 0;
                    bits >>= 1;
                } else if (((x ^ y) & 1) == 0) {
                    Share(left + x, bottom + y) = SMOOTH[bits & 3];
                    bits >>= 2;
                }
            }
    }

    void FillShares(int wordX, int wordY)
    {
        const Word& word = m_words[size_t(wordY * m_across + wordX)];
        if (m_wordWidth == 4 || !(word.m_colors & 1)) return;
        const bool isOneWay = word.m_shares & 1, isUpright = word.m_shares >> 20 & 1;
        for (int i = 0; i < m_wordWidth * WORD_HEIGHT; ++i) {
            const int x = wordX * m_wordWidth + i % m_wordWidth, y = wordY * WORD_HEIGHT + i / m_wordWidth;
            if (((x ^ y) & 1) == 0) continue;
            const int across = Share(x - 1, y) + Share(x + 1, y), up = Share(x, y - 1) + Share(x, y + 1);
            Share(x, y) = uint8_t(!isOneWay ? (across + up + 2) / 4 : ((isUpright ? up : across) + 1) / 2);
        }
    }

    static Channels FirstOf(uint32_t colors)
    {
        const auto bits = [colors](int from, int count) { return int(colors >> from & ((1u << count) - 1)); };
        if (bits(15, 1)) return {bits(10, 5), bits(5, 5), bits(1, 4) << 1 | bits(4, 1), 15};
        return {bits(8, 4) << 1 | bits(11, 1), bits(4, 4) << 1 | bits(7, 1), bits(1, 3) << 2 | bits(2, 2), bits(12, 3) << 1};
    }
    static Channels SecondOf(uint32_t colors)
    {
        const auto bits = [colors](int from, int count) { return int(colors >> from & ((1u << count) - 1)); };
        if (bits(31, 1)) return {bits(26, 5), bits(21, 5), bits(16, 5), 15};
        return {bits(24, 4) << 1 | bits(27, 1), bits(20, 4) << 1 | bits(23, 1), bits(16, 4) << 1 | bits(19, 1), bits(28, 3) << 1};
    }

    // Between the middles of four words
    Channels Soft(Channels (*of)(uint32_t), int x, int y) const
    {
        const int fromX = (x - m_wordWidth / 2) & (m_width - 1), fromY = (y - WORD_HEIGHT / 2) & (m_height - 1);
        const int column = fromX / m_wordWidth, row = fromY / WORD_HEIGHT, right = fromX % m_wordWidth, up = fromY % WORD_HEIGHT;
        Channels sum{};
        for (int i = 0; i < 4; ++i) {
            const int part = (i & 1 ? right : m_wordWidth - right) * (i & 2 ? up : WORD_HEIGHT - up);
            const Word& word = m_words[size_t((row + (i >> 1)) % m_up * m_across + (column + (i & 1)) % m_across)];
            const Channels color = of(word.m_colors);
            for (size_t channel = 0; channel < sum.size(); ++channel) sum[channel] += color[channel] * part;
        }
        const int extra = m_wordWidth == 8 ? 1 : 0; // there are twice as many parts
        for (size_t channel = 0; channel < 3; ++channel) sum[channel] = (sum[channel] >> (1 + extra)) + (sum[channel] >> (6 + extra));
        sum[3] = (sum[3] >> extra) + (sum[3] >> (4 + extra));
        return sum;
    }

    Color32 ColorAt(int x, int y) const
    {
        const Channels first = Soft(FirstOf, x, y), second = Soft(SecondOf, x, y);
        const int share = Share(x, y) & ~HOLE;
        const auto mix = [&](size_t channel) { return uint8_t((first[channel] * (8 - share) + second[channel] * share) / 8); };
        return {mix(0), mix(1), mix(2), Share(x, y) & HOLE ? uint8_t(0) : mix(3)};
    }

    const int m_wordWidth, m_across, m_up, m_width, m_height;
    std::vector<Word> m_words;
    std::vector<uint8_t> m_shares; // of the second colour, in eighths
};

Pixels UnpackPvrtc(int bitsForEach, int width, int height, std::span<const uint8_t> bytes)
{
    const int smallest = bitsForEach == 2 ? 16 : 8; // two words each way
    if (width < smallest || height < 8 || !std::has_single_bit(unsigned(width)) || !std::has_single_bit(unsigned(height))) return {};
    if (bytes.size() < size_t(width) * size_t(height) * size_t(bitsForEach) / 8) return {};
    return PvrtcPicture(bitsForEach, width, height, bytes).Unpack();
}

}
