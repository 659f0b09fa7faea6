/*
 * Turns the short text form of a rectangle into anchors, pivot, position and size. ReadText takes
 * off the pivot, reads a word and its numbers and looks the word up in WORDS; MakeSpans then works
 * out anchors and offsets for each axis, and SetOffsets makes position and size of them. The pivot
 * has to be known by then, since the position depends on it. The caller's value is written only on
 * success.
 */
#include "engine/ui/canvas/RectPlace.h"
#include "engine/core/Words.h"
#include <span>

namespace engine {

void RectPlace::SetOffsets(Vector2 lower, Vector2 upper)
{
    m_sizeDelta = upper - lower;
    m_position = lower + m_sizeDelta * m_pivot;
}

// "left", "wide-top": -1 is the lower edge of an axis, 1 the upper one, 0 the middle.
struct RectWord {
    std::string_view m_word;
    int m_x, m_y;
    enum eForm { Fixed, Wide, Tall, Part } m_form = Fixed;
};
static constexpr RectWord WORDS[] = {
    {"centre", 0, 0},
    {"top", 0, 1},
    {"bottom", 0, -1},
    {"left", -1, 0},
    {"right", 1, 0},
    {"top-left", -1, 1},
    {"top-right", 1, 1},
    {"bottom-left", -1, -1},
    {"bottom-right", 1, -1},
    {"wide", 0, 0, RectWord::Wide},
    {"wide-top", 0, 1, RectWord::Wide},
    {"wide-bottom", 0, -1, RectWord::Wide},
    {"tall", 0, 0, RectWord::Tall},
    {"tall-left", -1, 0, RectWord::Tall},
    {"tall-right", 1, 0, RectWord::Tall},
    {"stretch", 0, 0, RectWord::Part},
    {"part", 0, 0, RectWord::Part},
};

struct Span {
    float m_anchorMin, m_anchorMax, m_lower, m_upper; // the last two are offsets from the anchors
};

// At an upper edge the distance counts back from anchor 1: distance 24 and size 80 give offsets
// -104 and -24. Without an edge it shifts the middle.
static Span FixedSpan(int edge, float distance, float size)
{
    if (edge < 0) return {0, 0, distance, distance + size};
    if (edge > 0) return {1, 1, -distance - size, -distance};
    return {0.5f, 0.5f, distance - size / 2, distance + size / 2};
}

static bool MakeSpans(const RectWord& word, std::span<const float> numbers, Span& x, Span& y)
{
    const size_t count = numbers.size();
    switch (word.m_form) {
    case RectWord::Fixed:
        if (count != 4) return false;
        x = FixedSpan(word.m_x, numbers[0], numbers[2]);
        y = FixedSpan(word.m_y, numbers[1], numbers[3]);
        return true;
    case RectWord::Wide:
    // A strip's word names an edge on one axis at most, so m_x + m_y is that edge whichever axis
    // it lies on.
    case RectWord::Tall: {
        if (count < 2 || count > 4) return false;
        const float margin = count > 2 ? numbers[2] : 0, end = count > 3 ? numbers[3] : margin;
        (word.m_form == RectWord::Wide ? x : y) = {0, 1, margin, -end};
        (word.m_form == RectWord::Wide ? y : x) = FixedSpan(word.m_x + word.m_y, numbers[0], numbers[1]);
        return true;
    }
    case RectWord::Part: {
        const bool isAll = word.m_word == "stretch";
        // first(4) and subspan(4) below need at least four numbers.
        if (!isAll && count < 4) return false;
        const float whole[] = {0, 0, 1, 1};
        const std::span<const float> part = isAll ? whole : numbers.first(4), margins = isAll ? numbers : numbers.subspan(4);
        if (margins.size() != 0 && margins.size() != 1 && margins.size() != 4) return false;
        // One margin serves all sides. "part 0 0 0.5 1 12" gives x the anchors 0 and 0.5 with
        // offsets 12 and -12.
        auto margin = [&](size_t side) { return margins.empty() ? 0 : margins[margins.size() == 1 ? 0 : side]; };
        x = {part[0], part[2], margin(0), -margin(2)};
        y = {part[1], part[3], margin(1), -margin(3)};
        return true;
    }
    }
    return false;
}

bool ReadText(std::string_view text, RectPlace& value)
{
    RectPlace place;
    if (const size_t pivot = text.find(" pivot "); pivot != std::string_view::npos) {
        if (!ReadText(text.substr(pivot + 7), place.m_pivot)) return false;
        text = text.substr(0, pivot);
    }
    std::string_view name;
    if (!NextWord(text, name)) return false;
    float numbers[8];
    size_t count = 0;
    // A ninth number fails before it could be written past the array.
    for (std::string_view number; NextWord(text, number); ++count)
        if (count == std::size(numbers) || !ReadText(number, numbers[count])) return false;
    for (const RectWord& word : WORDS) {
        if (word.m_word != name) continue;
        Span x{}, y{};
        if (!MakeSpans(word, {numbers, count}, x, y)) return false;
        place.m_anchorMin = {x.m_anchorMin, y.m_anchorMin};
        place.m_anchorMax = {x.m_anchorMax, y.m_anchorMax};
        place.SetOffsets({x.m_lower, y.m_lower}, {x.m_upper, y.m_upper});
        value = place;
        return true;
    }
    return false;
}

}
