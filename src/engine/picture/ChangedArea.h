#pragma once
// The part of a screen that has to be drawn anew, as a few rectangles of whole pixels.
#include "engine/core/Scratch.h"
#include "engine/core/Vectors.h"
#include <vector>

namespace engine {

struct PixelRect {
    int m_left = 0, m_bottom = 0, m_right = 0, m_top = 0; // the last two are outside
    bool operator==(const PixelRect&) const = default;
    bool IsEmpty() const { return m_left >= m_right || m_bottom >= m_top; }
    int64_t Size() const { return IsEmpty() ? 0 : int64_t(m_right - m_left) * (m_top - m_bottom); }
    bool Contains(const PixelRect& other) const
    {
        return other.m_left >= m_left && other.m_bottom >= m_bottom && other.m_right <= m_right && other.m_top <= m_top;
    }
    bool Overlaps(const PixelRect& other) const { return !Common(other).IsEmpty(); }
    PixelRect Common(const PixelRect& other) const;
    PixelRect Around(const PixelRect& other) const; // the smallest that holds both
    static PixelRect Touched(const Rect& rect);     // all pixels that it reaches
};

// What is still open to the eye while something solid after the other is laid over it.
class OpenArea {
public:
    explicit OpenArea(PixelRect screen) : m_parts{screen} {}
    void Cover(const PixelRect& solid);
    bool IsEmpty() const { return m_parts.empty(); }
    const Scratch<PixelRect>& Parts() const { return m_parts; }

private:
    Scratch<PixelRect> m_parts;
};

// It is filled from the topmost thing down.
class ChangedArea {
public:
    explicit ChangedArea(PixelRect screen) : m_screen(screen) {}
    void Add(PixelRect rect);
    void Cover(const PixelRect& solid) { m_covers.push_back(solid); } // hides what is added from then on
    void Join(const PixelRect& whole); // what reaches into this becomes one part, so that it is drawn but once
    bool IsWhole() const { return !m_parts.empty() && m_parts.front() == m_screen; }
    const std::vector<PixelRect>& Parts() const { return m_parts; }

private:
    void AddOpen(PixelRect rect);
    PixelRect m_screen;
    std::vector<PixelRect> m_parts;
    Scratch<PixelRect> m_covers;
};

}
