#pragma once
// The shapes and measures of letters. The measures need no screen; the shapes lie in one atlas for all fonts and stay sharp at every size.
// All measures are for a font size of 1: multiply by the size.
#include "engine/core/Asset.h"
#include "engine/core/Utf8.h"
#include "engine/picture/UiVertex.h"
#include <memory>
#include <string_view>
#include <unordered_map>
#include <vector>

namespace engine {

struct FontFace;

struct LetterLook {
    float m_size = 28; // in canvas units
    Color m_color = Color::White();
    float m_outline = 0; // its width, in canvas units like all of these
    float m_blur = 0;    // of the edge, for shadows and glows
    Color m_outlineColor = Color::Clear();
    float m_pixelsPerUnit = 1; // how large it will be on the screen, so that the sharpest shape is taken
};

class Font : public Asset {
public:
    static std::shared_ptr<Font> Regular(); // the game's own, with the fallback for other scripts behind it
    static std::shared_ptr<Font> Bold();
    explicit Font(std::vector<std::string> files); // the first that has a letter gives it
    ~Font() override;

    float Advance(char32_t letter) const;
    float Kerning(char32_t left, char32_t right) const;
    float Ascent() const { return m_ascent; }         // from the base line up
    float Descent() const { return m_descent; }       // from the base line down, positive
    float LineHeight() const { return m_lineHeight; } // from base line to base line
    float CapHeight() const { return m_capHeight; }   // of "H", for centring by eye
    bool Has(char32_t letter) const;

    // Adds the letter's quad with its origin on the base line. Nothing for letters without a shape.
    void AddLetter(std::vector<UiVertex>& vertices, char32_t letter, Vector2 origin, const LetterLook& look) const;

private:
    struct Letter {
        FontFace* m_face = nullptr; // none when no file has it
        uint32_t m_index = 0;       // in the face
        float m_advance = 0;
    };
    const Letter& Find(char32_t letter) const;
    std::vector<std::unique_ptr<FontFace>> m_faces;
    mutable std::unordered_map<char32_t, Letter> m_letters;
    float m_ascent = 0, m_descent = 0, m_lineHeight = 0, m_capHeight = 0;
};

}
