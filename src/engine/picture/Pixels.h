#pragma once
// A picture in memory: rows of pixels from the bottom up. Reads and writes PNG and JPEG, and draws SVG at any size.
#include "engine/picture/Color32.h"
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

struct Pixels {
    int m_width = 0, m_height = 0;
    std::vector<Color32> m_colors;

    Pixels() = default;
    Pixels(int width, int height, Color32 color = {0, 0, 0, 0});
    bool IsEmpty() const { return m_colors.empty(); }
    Color32& At(int x, int y) { return m_colors[size_t(y) * size_t(m_width) + size_t(x)]; }
    Color32 At(int x, int y) const { return m_colors[size_t(y) * size_t(m_width) + size_t(x)]; }
    Pixels Half() const; // each pixel the mean of four

    // Bytes of a PNG, JPEG or other usual picture file; empty when they are none.
    static Pixels Decode(std::span<const uint8_t> bytes);
    static Pixels DrawSvg(const std::string& text, int width, int height);
    // The same in parts, each by any thread: large drawings take long. The pixels have their size already.
    static int SvgParts(int width, int height);
    static void DrawSvgPart(const std::string& text, int part, Pixels& into);
    static Vector2 SvgSize(const std::string& text); // as it says itself
    std::vector<uint8_t> ToPng() const;
    std::vector<uint8_t> ToJpeg(int quality = 75) const;
    void Save(const std::string& file) const; // by its ending
};

}
