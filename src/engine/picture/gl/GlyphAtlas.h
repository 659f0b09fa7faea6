#pragma once
// Where the shapes of letters lie: pages of distances to the letter's edge, which the shader turns into sharp letters of any size.
// A shape is measured when it is first asked for and drawn only when a picture needs its page.
#include "engine/core/Vectors.h"
#include <cstdint>
#include <functional>
#include <span>
#include <unordered_map>
#include <vector>

typedef struct FT_FaceRec_* FT_Face;

namespace engine {

class GlyphAtlas {
public:
    static constexpr int PAGE = 1024, MOST_PAGES = 32, SPREAD = 8; // texels that distances reach to either side

    struct Glyph {
        Rect m_box;           // in texels from the letter's origin, with the spread around
        int m_x = 0, m_y = 0; // its lower left texel
        uint8_t m_page = 0;
        bool m_isEmpty = true;
    };

    static GlyphAtlas& Instance();                             // of the current world
    const Glyph& Find(FT_Face face, uint32_t index, int size); // in texels for each em
    int PageCount() const { return int(m_pages.size()); }
    void MarkChanged();                                  // all pages
    bool DrawSome(const std::function<bool()>& hasTime); // of the shapes that were asked for; whether all are there now
    // Hands over the rows that have changed since the last call.
    void TakeChanges(const std::function<void(int page, int firstRow, std::span<const uint8_t> texels)>& take);

private:
    struct Waiting {
        FT_Face m_face;
        uint32_t m_index;
        int m_size;
        Glyph m_glyph;
    };
    struct Page {
        std::vector<uint8_t> m_texels;
        int m_firstChanged = 0, m_lastChanged = PAGE - 1; // rows
    };
    bool Place(Glyph& glyph);
    void Draw(const Waiting& waiting);

    std::unordered_map<uint64_t, Glyph> m_glyphs;
    std::vector<Waiting> m_waiting;
    std::vector<Page> m_pages;
    int m_x = PAGE, m_y = PAGE, m_rowHeight = 0;
};

}
