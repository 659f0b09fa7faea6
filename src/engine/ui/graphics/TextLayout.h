#pragma once
// Where each letter of a text lies: lines, wrapping, markup, and the size at which it fits. Markup is <color=#RRGGBB>, <b>, <i> and
// <size=30>, each until its closing tag; anything else between angle brackets is text.
#include "engine/core/Scratch.h"
#include "engine/picture/Font.h"
#include "engine/ui/Anchor.h"
#include <string>

namespace engine {

struct TextStyle {
    float m_size = 28;
    float m_smallest = 0; // when set, the text shrinks down to this until it fits
    eAnchor m_anchor = eAnchor::Centre;
    bool m_isBold = true, m_isWrapped = true, m_hasMarkup = true;
    float m_lineSpacing = 1; // as a multiple of the font's own
    bool operator==(const TextStyle&) const = default;
};

class TextLayout {
public:
    struct Letter {
        char32_t m_code;
        uint32_t m_source; // where it stands in the text, in bytes
        float m_x = 0;     // from the start of the line
        float m_size = 0, m_width = 0;
        Color m_color; // times the label's own
        bool m_isBold = false, m_isItalic = false;
    };
    struct Line {
        uint32_t m_first, m_count; // letters
        uint32_t m_source;         // where its first letter stands in the text, in bytes
        float m_width = 0;         // without blanks at its end
        Vector2 m_start{};         // of its base line
    };

    TextLayout(std::string_view text, const TextStyle& style, const Rect& area);
    std::span<const Letter> Letters() const { return m_letters; }
    std::span<const Line> Lines() const { return m_lines; }
    float FontSize() const { return m_fontSize; } // the one that fits, when the style lets it shrink
    Vector2 Size() const;                         // that the text takes up
    static const Font& FontOf(bool isBold) { return isBold ? *Font::Bold() : *Font::Regular(); }

private:
    void Read(std::string_view text);
    void Break(float width);
    void EndLine(uint32_t first, uint32_t end);
    void MakeFit(Vector2 size);
    void PutInto(const Rect& area);
    float LineHeight() const;
    const TextStyle m_style;
    float m_fontSize;
    Scratch<Letter> m_letters;
    Scratch<Line> m_lines;
    bool m_hasBrokenWord = false;
};

}
