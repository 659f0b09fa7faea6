#pragma once
// Shows a text: the one that its key stands for, or a plain one that the program wrote. Markup and wrapping are those of TextLayout.
#include "engine/ui/canvas/Graphic.h"
#include "engine/ui/graphics/TextLayout.h"
#include "engine/ui/layout/Layout.h"

namespace engine {

class Label : public Graphic, public ILayoutElement {
public:
    Label() { m_catchesPointers = false; }
    const std::string& Text() const;     // as it shows
    void SetText(std::string_view text); // as it stands
    const std::string& Key() const { return m_text; }
    void SetKey(std::string key); // looked up, also after a change of language
    void MarkTextChanged();

    const TextStyle& Style() const { return m_style; }
    void SetStyle(const TextStyle& style);
    float FontSize() const { return m_style.m_size; }
    void SetFontSize(float size) { SetPart<&TextStyle::m_size>(size); }
    eAnchor Anchor() const { return m_style.m_anchor; }
    void SetAnchor(eAnchor anchor) { SetPart<&TextStyle::m_anchor>(anchor); }

    TextLayout Arranged(std::string_view text) const;              // as it would lie in this label
    std::vector<uint32_t> LineStarts(std::string_view text) const; // where each line's first letter stands in that text, in bytes
    Vector2 PreferredSize(std::string_view text) const;            // its width on one line, and its height at this label's width
    float FittedFontSize() const { return Arranged(Text()).FontSize(); }

    void Measure(eAxis axis) override;
    LayoutSizes Sizes(eAxis axis) const override;

protected:
    void Populate(UiMesh& mesh) override;

private:
    template <auto PART> auto Part() const { return m_style.*PART; }
    template <auto PART> void SetPart(std::remove_reference_t<decltype(std::declval<TextStyle&>().*PART)> value)
    {
        TextStyle style = m_style;
        style.*PART = value;
        SetStyle(style);
    }

    std::string m_text;
    bool m_isPlain = false, m_isUpper = false;
    TextStyle m_style;
    mutable std::string m_shown;
    mutable bool m_isTextStale = true;
    Vector2 m_preferred;
    static const bool g_described;
};

}
