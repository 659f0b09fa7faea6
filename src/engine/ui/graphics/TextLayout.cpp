#include "engine/ui/graphics/TextLayout.h"
#include "engine/core/Words.h"

namespace engine {

TextLayout::TextLayout(std::string_view text, const TextStyle& style, const Rect& area) : m_style(style), m_fontSize(style.m_size)
{
    Read(text);
    if (m_style.m_smallest > 0)
        MakeFit(area.Size());
    else
        Break(area.width);
    PutInto(area);
}

// What the tags around a letter say of it.
struct Markup {
    static constexpr float LARGEST = 1000; // whoever wrote the text
    struct Tag {
        std::string_view m_name;
        float m_size;
        Color m_color;
        bool m_isBold, m_isItalic;
    };
    Scratch<Tag> m_open;

    bool Read(std::string_view tag)
    {
        if (tag.starts_with('/')) return Close(tag.substr(1));
        const size_t equals = std::min(tag.find('='), tag.size());
        std::string_view value = tag.substr(std::min(equals + 1, tag.size()));
        if (value.size() > 1 && value.starts_with('"') && value.ends_with('"')) value = value.substr(1, value.size() - 2);
        Tag next = m_open.back();
        next.m_name = tag.substr(0, equals);
        bool isKnown = false;
        if (next.m_name == "color") isKnown = ReadText(value, next.m_color);
        if (next.m_name == "size") isKnown = ReadText(value, next.m_size) && next.m_size > 0 && next.m_size <= LARGEST;
        if (tag == "b") isKnown = next.m_isBold = true;
        if (tag == "i") isKnown = next.m_isItalic = true;
        if (isKnown) m_open.push_back(next);
        return isKnown;
    }
    bool Close(std::string_view name)
    {
        const auto found = std::find_if(m_open.rbegin(), m_open.rend() - 1, [&](const Tag& tag) { return tag.m_name == name; });
        if (found != m_open.rend() - 1) m_open.erase(std::next(found).base());
        return name == "color" || name == "size" || name == "b" || name == "i";
    }
};

void TextLayout::Read(std::string_view text)
{
    Markup markup;
    markup.m_open.push_back({{}, m_fontSize, Color::White(), m_style.m_isBold, false});
    const char* start = text.data();
    while (!text.empty()) {
        const size_t end = m_style.m_hasMarkup && text[0] == '<' ? text.find('>') : std::string_view::npos;
        if (end != std::string_view::npos && markup.Read(text.substr(1, end - 1))) {
            text.remove_prefix(end + 1);
            continue;
        }
        const auto source = uint32_t(text.data() - start);
        const char32_t code = NextLetter(text);
        const Markup::Tag& look = markup.m_open.back();
        if (code != '\r') m_letters.push_back({code, source, 0, look.m_size, 0, look.m_color, look.m_isBold, look.m_isItalic});
    }
}

static bool IsBlank(char32_t code) { return code == ' ' || code == '\n' || code == '\t' || code == 0x200B; }

// Scripts without blanks between words may be broken at any letter.
static bool IsWordOfItsOwn(char32_t code) { return (code >= 0x2E80 && code < 0xAC00) || (code >= 0xF900 && code < 0xFB00); }

void TextLayout::Break(float width)
{
    m_lines.clear();
    m_hasBrokenWord = false;
    const auto count = uint32_t(m_letters.size());
    uint32_t first = 0, breakAt = 0; // a line may end before the letter breakAt
    float x = 0;
    for (uint32_t i = 0; i < count; ++i) {
        Letter& letter = m_letters[i];
        const Font& font = FontOf(letter.m_isBold);
        const bool isFirst = i == first;
        if (!isFirst && (IsBlank(m_letters[i - 1].m_code) || IsWordOfItsOwn(letter.m_code) || IsWordOfItsOwn(m_letters[i - 1].m_code)))
            breakAt = i;
        if (!isFirst) x += font.Kerning(m_letters[i - 1].m_code, letter.m_code) * letter.m_size;
        letter.m_x = x;
        letter.m_width = letter.m_code == '\n' || letter.m_code == 0x200B ? 0 : font.Advance(letter.m_code) * letter.m_size;
        x += letter.m_width;
        if (m_style.m_isWrapped && !isFirst && !IsBlank(letter.m_code) && x > width + 0.01f) {
            const bool isWordTooLong = breakAt <= first;
            m_hasBrokenWord |= isWordTooLong;
            const uint32_t end = isWordTooLong ? i : breakAt;
            EndLine(first, end);
            first = breakAt = end;
            i = end - 1;
            x = 0;
        } else if (letter.m_code == '\n') {
            EndLine(first, i + 1);
            first = breakAt = i + 1;
            x = 0;
        }
    }
    EndLine(first, count);
}

void TextLayout::EndLine(uint32_t first, uint32_t end)
{
    uint32_t last = end;
    while (last > first && IsBlank(m_letters[last - 1].m_code)) --last;
    const float width = last > first ? m_letters[last - 1].m_x + m_letters[last - 1].m_width : 0;
    const uint32_t source = first < m_letters.size() ? m_letters[first].m_source : m_letters.empty() ? 0 : m_letters.back().m_source + 1;
    m_lines.push_back({first, end - first, source, width});
}

float TextLayout::LineHeight() const { return FontOf(m_style.m_isBold).LineHeight() * m_fontSize * m_style.m_lineSpacing; }

Vector2 TextLayout::Size() const
{
    const Font& font = FontOf(m_style.m_isBold);
    float width = 0;
    for (const Line& line : m_lines) width = std::max(width, line.m_width);
    return {width, (font.Ascent() + font.Descent()) * m_fontSize + float(m_lines.size() - 1) * LineHeight()};
}

void TextLayout::MakeFit(Vector2 size)
{
    float low = std::min(m_style.m_smallest, m_style.m_size), high = m_style.m_size;
    const float spaceForRounding = 0.01f;
    auto fits = [&](float fontSize) {
        for (Letter& letter : m_letters) letter.m_size *= fontSize / m_fontSize;
        m_fontSize = fontSize;
        Break(size.x);
        const Vector2 taken = Size();
        return !m_hasBrokenWord && taken.x <= size.x + spaceForRounding && taken.y <= size.y + spaceForRounding;
    };
    if (fits(high)) return;
    while (high - low > 0.25f) {
        const float middle = (low + high) / 2;
        (fits(middle) ? low : high) = middle;
    }
    fits(low);
}

// Texts in the middle of the area are centred by the height of capitals, as the eye sees them.
void TextLayout::PutInto(const Rect& area)
{
    const Font& font = FontOf(m_style.m_isBold);
    const Vector2 fraction = Fraction(m_style.m_anchor);
    const float below = float(m_lines.size() - 1) * LineHeight();
    const float highest = area.YMax() - font.Ascent() * m_fontSize, lowest = area.y + font.Descent() * m_fontSize + below;
    const float middle = area.Centre().y + (below - font.CapHeight() * m_fontSize) / 2;
    float y = fraction.y == 1 ? highest : fraction.y == 0 ? lowest : middle;
    for (Line& line : m_lines) {
        line.m_start = {area.x + (area.width - line.m_width) * fraction.x, y};
        y -= LineHeight();
    }
}

}
