#pragma once
// How a rectangle is tied to its parent's, and the short way to write it in content files.
//
// A rectangle of a fixed size names the edges that it keeps its distance from, then x, y, width and height. Distances count inwards from
// those edges to the nearest edge of the rectangle; along an axis without one, x goes right and y goes up from the middle:
//     "centre 0 0 600 400"   "top 0 24 1032 132"   "bottom-left 24 32 184 148"
//     centre, top, bottom, left, right, top-left, top-right, bottom-left, bottom-right
// A strip runs along the parent's whole width or height. It says its distance from the edge, its thickness, and the margins at its ends if
// it has any:
//     "wide-top 0 140"   "wide-bottom 0 204 24"   "tall-left 24 184 100 100"
//     wide-top, wide-bottom, tall-left, tall-right, and wide or tall for the middle
// A part of the parent, as fractions of its size (left, bottom, right, top), with margins if it has any; "stretch" is all of it:
//     "stretch"   "stretch 12"   "stretch 24 0 24 100"   "part 0 0 0.5 1"   "part 0 0 0.5 1 12"
// Margins are one number for all sides, or left, bottom, right and top.
//
// The pivot, about which the object turns and grows, is the middle unless the text ends with another one: "top 0 24 600 80 pivot 0.5 1".
#include "engine/core/Words.h"

namespace engine {

struct RectPlace {
    Vector2 m_anchorMin{0.5f, 0.5f}, m_anchorMax{0.5f, 0.5f}; // points of the parent, from 0 to 1
    Vector2 m_pivot{0.5f, 0.5f};                              // a point of the rectangle itself
    Vector2 m_position;                                       // from the anchors to the pivot
    Vector2 m_sizeDelta{100, 100};                            // how much larger it is than the area between the anchors
    constexpr bool operator==(const RectPlace&) const = default;
    // From the anchors' corners to its own: inwards is positive at the lower corner, negative at the upper one.
    Vector2 OffsetMin() const { return m_position - m_sizeDelta * m_pivot; }
    Vector2 OffsetMax() const { return OffsetMin() + m_sizeDelta; }
    void SetOffsets(Vector2 lower, Vector2 upper);
};

bool ReadText(std::string_view text, RectPlace& value);
template <>
inline constexpr const char* TEXT_FORM<RectPlace> = "a place as RectPlace.h explains them: top 0 24 600 80, wide-top 0 140, stretch 12";

}
