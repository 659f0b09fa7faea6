#include "engine/picture/ChangedArea.h"
#include <algorithm>
#include <cmath>

namespace engine {

static constexpr size_t MOST_PARTS = 8;
static constexpr int64_t PIXELS_FOR_A_PART = 6000; // as many are drawn in the time that another part takes

PixelRect PixelRect::Common(const PixelRect& other) const
{
    return {std::max(m_left, other.m_left), std::max(m_bottom, other.m_bottom), std::min(m_right, other.m_right),
            std::min(m_top, other.m_top)};
}

PixelRect PixelRect::Around(const PixelRect& other) const
{
    return {std::min(m_left, other.m_left), std::min(m_bottom, other.m_bottom), std::max(m_right, other.m_right),
            std::max(m_top, other.m_top)};
}

PixelRect PixelRect::Touched(const Rect& rect)
{
    static constexpr float FARTHEST = 1e6f; // what lies beyond is on no screen
    const auto down = [](float at) { return int(std::floor(std::clamp(at, -FARTHEST, FARTHEST))); };
    const auto up = [](float at) { return int(std::ceil(std::clamp(at, -FARTHEST, FARTHEST))); };
    return {down(rect.x), down(rect.y), up(rect.XMax()), up(rect.YMax())};
}

void ChangedArea::Add(PixelRect rect)
{
    rect = rect.Common(m_screen);
    if (rect.IsEmpty() || IsWhole()) return;
    OpenArea open(rect);
    for (const PixelRect& cover : m_covers)
        if (cover.Overlaps(rect)) open.Cover(cover);
    for (const PixelRect& part : open.Parts()) AddOpen(part);
}

void ChangedArea::AddOpen(PixelRect rect)
{
    while (true) {
        size_t nearest = 0;
        int64_t least = INT64_MAX; // pixels that would be drawn only because two parts become one
        for (size_t i = 0; i < m_parts.size(); ++i) {
            if (m_parts[i].Contains(rect)) return;
            const int64_t more = m_parts[i].Around(rect).Size() - m_parts[i].Size() - rect.Size();
            if (more < least) least = more, nearest = i;
        }
        if (m_parts.empty() || (least > PIXELS_FOR_A_PART && m_parts.size() < MOST_PARTS)) break;
        rect = rect.Around(m_parts[nearest]);
        m_parts.erase(m_parts.begin() + ptrdiff_t(nearest));
    }
    m_parts.push_back(rect);
}

void ChangedArea::Join(const PixelRect& whole)
{
    PixelRect joined;
    for (bool hasGrown = true; hasGrown;) {
        hasGrown = false;
        for (size_t i = m_parts.size(); i-- > 0;) {
            const bool reaches = m_parts[i].Overlaps(whole) || (!joined.IsEmpty() && m_parts[i].Overlaps(joined));
            if (!reaches) continue;
            joined = joined.IsEmpty() ? m_parts[i] : joined.Around(m_parts[i]);
            m_parts.erase(m_parts.begin() + ptrdiff_t(i));
            hasGrown = true;
        }
    }
    if (!joined.IsEmpty()) m_parts.push_back(joined);
}

void OpenArea::Cover(const PixelRect& solid)
{
    for (size_t i = m_parts.size(); i-- > 0;) {
        const PixelRect part = m_parts[i], hidden = part.Common(solid);
        if (hidden.IsEmpty()) continue;
        m_parts.erase(m_parts.begin() + ptrdiff_t(i));
        for (const PixelRect& rest : {PixelRect{part.m_left, part.m_bottom, part.m_right, hidden.m_bottom},
                                      PixelRect{part.m_left, hidden.m_top, part.m_right, part.m_top},
                                      PixelRect{part.m_left, hidden.m_bottom, hidden.m_left, hidden.m_top},
                                      PixelRect{hidden.m_right, hidden.m_bottom, part.m_right, hidden.m_top}})
            if (!rest.IsEmpty()) m_parts.push_back(rest);
    }
}

}
