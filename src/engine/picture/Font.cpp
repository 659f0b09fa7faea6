#include "engine/picture/Font.h"
#include "engine/core/WorldLocal.h"
#include "engine/picture/gl/GlyphAtlas.h"
#include <algorithm>
#include <fmt/format.h>
#include <ft2build.h>
#include <stdexcept>
#include FT_FREETYPE_H

namespace engine {

static constexpr int SIZES[] = {16, 24, 32, 48, 64, 96}; // at which shapes are kept, in texels for each em

struct FontLibrary {
    FT_Library m_library = nullptr;
    FontLibrary() { FT_Init_FreeType(&m_library); }
    ~FontLibrary() { FT_Done_FreeType(m_library); }
};
static const WorldLocal<FontLibrary> g_library;

// Opened when a letter is first looked for in it: most players never need the large fonts of other scripts.
struct FontFace {
    std::string m_file;
    FT_Face m_face = nullptr;
    bool m_isOpen = false;

    explicit FontFace(std::string file) : m_file(std::move(file)) {}
    FT_Face Open()
    {
        if (!std::exchange(m_isOpen, true) && FT_New_Face(g_library->m_library, m_file.c_str(), 0, &m_face)) m_face = nullptr;
        return m_face;
    }
    float PerEm(FT_Pos units) const { return float(units) / float(m_face->units_per_EM); }
};

Font::Font(std::vector<std::string> files)
{
    for (std::string& file : files) m_faces.push_back(std::make_unique<FontFace>(std::move(file)));
    const auto first = std::ranges::find_if(m_faces, [](auto& face) { return face->Open(); });
    if (first == m_faces.end()) throw std::runtime_error("no font is installed: the package fonts-play has the one that is wanted");
    const FontFace& face = **first;
    m_ascent = face.PerEm(face.m_face->ascender);
    m_descent = -face.PerEm(face.m_face->descender);
    m_lineHeight = face.PerEm(face.m_face->height);
    if (!FT_Load_Char(face.m_face, 'H', FT_LOAD_NO_SCALE)) m_capHeight = face.PerEm(face.m_face->glyph->metrics.horiBearingY);
}

Font::~Font() = default;

struct OwnFonts {
    std::shared_ptr<Font> m_regular, m_bold;
};
static const WorldLocal<OwnFonts> g_fonts;

static std::shared_ptr<Font> Open(std::shared_ptr<Font>& held, const char* weight)
{
    if (!held)
        held = std::make_shared<Font>(std::vector{
            fmt::format("/usr/share/fonts/truetype/play/Play-{}.ttf", weight),
            fmt::format("/usr/share/fonts/opentype/noto/NotoSansCJK-{}.ttc", weight),
            fmt::format("/usr/share/fonts/truetype/dejavu/DejaVuSans{}.ttf", weight == std::string_view("Bold") ? "-Bold" : ""),
        });
    return held;
}

std::shared_ptr<Font> Font::Regular() { return Open(g_fonts->m_regular, "Regular"); }
std::shared_ptr<Font> Font::Bold() { return Open(g_fonts->m_bold, "Bold"); }

const Font::Letter& Font::Find(char32_t letter) const
{
    const auto [place, isNew] = m_letters.try_emplace(letter);
    Letter& found = place->second;
    if (!isNew) return found;
    for (const auto& face : m_faces) {
        const uint32_t index = face->Open() ? FT_Get_Char_Index(face->m_face, letter) : 0;
        if (!index || FT_Load_Glyph(face->m_face, index, FT_LOAD_NO_SCALE)) continue;
        found = {face.get(), index, face->PerEm(face->m_face->glyph->metrics.horiAdvance)};
        return found;
    }
    return found;
}

bool Font::Has(char32_t letter) const { return Find(letter).m_face; }
float Font::Advance(char32_t letter) const { return Find(letter).m_advance; }

float Font::Kerning(char32_t left, char32_t right) const
{
    const Letter &a = Find(left), &b = Find(right);
    if (!a.m_face || a.m_face != b.m_face || !FT_HAS_KERNING(a.m_face->m_face)) return 0;
    FT_Vector kerning{};
    FT_Get_Kerning(a.m_face->m_face, a.m_index, b.m_index, FT_KERNING_UNSCALED, &kerning);
    return a.m_face->PerEm(kerning.x);
}

// The smallest that isn't drawn larger than it is kept; a wide outline needs a smaller one, for distances reach only so far.
static int ChooseSize(const LetterLook& look)
{
    const float wanted = look.m_size * look.m_pixelsPerUnit;
    const float outline = (look.m_outline + look.m_blur) / look.m_size;
    int chosen = SIZES[0];
    for (const int size : SIZES) {
        if (outline * float(size) > GlyphAtlas::SPREAD - 1) break;
        chosen = size;
        if (float(size) >= wanted) break;
    }
    return chosen;
}

void Font::AddLetter(std::vector<UiVertex>& vertices, char32_t letter, Vector2 origin, const LetterLook& look) const
{
    const Letter& found = Find(letter);
    if (!found.m_face) return;
    const int size = ChooseSize(look);
    const GlyphAtlas::Glyph& glyph = GlyphAtlas::Instance().Find(found.m_face->m_face, found.m_index, size);
    if (glyph.m_isEmpty) return;
    const float unitsPerTexel = look.m_size / float(size);
    // Only as much of the surroundings as can be seen.
    const float margin = std::min((look.m_outline + look.m_blur + 1 / look.m_pixelsPerUnit) / unitsPerTexel + 1, float(GlyphAtlas::SPREAD));
    const float cut = float(GlyphAtlas::SPREAD) - margin;
    const Rect box{glyph.m_box.x + cut, glyph.m_box.y + cut, glyph.m_box.width - 2 * cut, glyph.m_box.height - 2 * cut};
    UiVertex vertex;
    vertex.m_halfSize.x = 1 / unitsPerTexel;
    vertex.m_radius = look.m_blur;
    vertex.m_rim = look.m_outline;
    vertex.m_color = look.m_color;
    vertex.m_rimColor = look.m_outlineColor;
    vertex.m_shape = eUiShape::Letter;
    vertex.m_page = glyph.m_page;
    for (const Vector2 corner : {Vector2{0, 0}, Vector2{0, 1}, Vector2{1, 1}, Vector2{1, 0}}) {
        const Vector2 texel = box.Min() + corner * box.Size();
        vertex.m_place = texel * unitsPerTexel;
        vertex.m_position = origin + vertex.m_place;
        vertex.m_uv = (Vector2{float(glyph.m_x), float(glyph.m_y)} + texel - glyph.m_box.Min()) / float(GlyphAtlas::PAGE);
        vertices.push_back(vertex);
    }
}

}
