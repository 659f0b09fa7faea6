#include "engine/picture/gl/GlyphAtlas.h"
#include "engine/core/WorldLocal.h"
#include "engine/picture/gl/EdgeDistances.h"
#include <algorithm>
#include <cstring>
#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H

namespace engine {

static const WorldLocal<GlyphAtlas> g_atlas;
static constexpr FT_Int32 PLAIN_OUTLINE = FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP;

GlyphAtlas& GlyphAtlas::Instance() { return *g_atlas; }

const GlyphAtlas::Glyph& GlyphAtlas::Find(FT_Face face, uint32_t index, int size)
{
    const uint64_t key = reinterpret_cast<uintptr_t>(face) * 0x9E3779B97F4A7C15u + (uint64_t(index) << 8) + uint64_t(size);
    const auto [found, isNew] = m_glyphs.try_emplace(key);
    Glyph& glyph = found->second;
    if (!isNew) return glyph;
    FT_Set_Pixel_Sizes(face, 0, FT_UInt(size));
    if (FT_Load_Glyph(face, index, PLAIN_OUTLINE) || face->glyph->format != FT_GLYPH_FORMAT_OUTLINE) return glyph;
    FT_BBox box;
    FT_Outline_Get_CBox(&face->glyph->outline, &box);
    if (box.xMin >= box.xMax || box.yMin >= box.yMax) return glyph;
    const auto down = [](FT_Pos at) { return float(at >> 6) - SPREAD; };
    const auto up = [](FT_Pos at) { return float((at + 63) >> 6) + SPREAD; };
    glyph.m_box = {down(box.xMin), down(box.yMin), up(box.xMax) - down(box.xMin), up(box.yMax) - down(box.yMin)};
    glyph.m_isEmpty = !Place(glyph);
    if (!glyph.m_isEmpty) m_waiting.push_back({face, index, size, glyph});
    return glyph;
}

bool GlyphAtlas::Place(Glyph& glyph)
{
    const int width = int(glyph.m_box.width), height = int(glyph.m_box.height);
    if (width > PAGE || height > PAGE) return false;
    if (m_x + width > PAGE) m_x = 0, m_y += std::exchange(m_rowHeight, 0);
    if (m_pages.empty() || m_y + height > PAGE) {
        if (m_pages.size() == MOST_PAGES) return false;
        m_pages.emplace_back().m_texels.resize(size_t(PAGE) * PAGE);
        m_x = m_y = m_rowHeight = 0;
    }
    glyph.m_x = m_x, glyph.m_y = m_y;
    glyph.m_page = uint8_t(m_pages.size() - 1);
    m_x += width;
    m_rowHeight = std::max(m_rowHeight, height);
    return true;
}

void GlyphAtlas::Draw(const Waiting& waiting)
{
    FT_Set_Pixel_Sizes(waiting.m_face, 0, FT_UInt(waiting.m_size));
    const FT_GlyphSlot slot = waiting.m_face->glyph;
    if (FT_Load_Glyph(waiting.m_face, waiting.m_index, PLAIN_OUTLINE) || FT_Render_Glyph(slot, FT_RENDER_MODE_NORMAL)) return;
    const Coverage drawn{slot->bitmap.buffer, int(slot->bitmap.width), int(slot->bitmap.rows), slot->bitmap.pitch};
    const std::vector<uint8_t> distances = EdgeDistances(drawn, SPREAD);
    const Glyph& glyph = waiting.m_glyph;
    Page& page = m_pages[glyph.m_page];
    const int width = int(glyph.m_box.width), height = int(glyph.m_box.height), pitch = drawn.m_width + 2 * SPREAD;
    const int left = slot->bitmap_left - SPREAD - int(glyph.m_box.x), top = int(glyph.m_box.YMax()) - slot->bitmap_top - SPREAD;
    for (int row = 0; row < drawn.m_height + 2 * SPREAD; ++row) {
        const int y = height - 1 - top - row, first = std::max(left, 0), last = std::min(left + pitch, width);
        if (y < 0 || y >= height || first >= last) continue;
        std::memcpy(&page.m_texels[size_t(glyph.m_y + y) * PAGE + size_t(glyph.m_x + first)],
                    &distances[size_t(row * pitch + first - left)], size_t(last - first));
    }
    page.m_firstChanged = std::min(page.m_firstChanged, glyph.m_y);
    page.m_lastChanged = std::max(page.m_lastChanged, glyph.m_y + height - 1);
}

void GlyphAtlas::MarkChanged()
{
    for (Page& page : m_pages) page.m_firstChanged = 0, page.m_lastChanged = PAGE - 1;
}

bool GlyphAtlas::DrawSome(const std::function<bool()>& hasTime)
{
    while (!m_waiting.empty() && hasTime()) {
        Draw(m_waiting.back());
        m_waiting.pop_back();
    }
    return m_waiting.empty();
}

void GlyphAtlas::TakeChanges(const std::function<void(int page, int firstRow, std::span<const uint8_t> texels)>& take)
{
    for (const Waiting& waiting : m_waiting) Draw(waiting);
    m_waiting.clear();
    for (size_t i = 0; i < m_pages.size(); ++i) {
        const int first = std::exchange(m_pages[i].m_firstChanged, PAGE), last = std::exchange(m_pages[i].m_lastChanged, -1);
        if (first > last) continue;
        take(int(i), first, std::span(m_pages[i].m_texels).subspan(size_t(first) * PAGE, size_t(last + 1 - first) * PAGE));
    }
}

}
