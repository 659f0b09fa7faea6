/*
 * Lays out a text and has the font add a shape for each letter. Text or style changes end in
 * MarkTextChanged, which makes the shown text stale, marks the graphic and tells the layout if the
 * label is running. Text then builds the shown text again when it is next asked. For the layout,
 * Measure has to run on an axis before Sizes can report it.
 */
#include "engine/ui/graphics/Label.h"
#include "engine/core/Describe.h"
#include "engine/ui/effects/OutlineEffect.h"
#include "engine/ui/Texts.h"

namespace engine {

const std::string& Label::Text() const
{
    // Only this flag renews the cached text, so whatever changes the texts behind the keys has to
    // call MarkTextChanged. The upper case is made after the lookup, as it must not touch the key.
    if (std::exchange(m_isTextStale, false)) {
        m_shown = m_isPlain ? m_text : Texts::Get(m_text);
        if (m_isUpper) m_shown = Texts::ToUpper(m_shown);
    }
    return m_shown;
}

void Label::SetText(std::string_view text)
{
    // The same characters as a key can show something else, so the kind is compared too.
    if (m_isPlain && text == m_text) return;
    m_text = text;
    m_isPlain = true;
    MarkTextChanged();
}

void Label::SetKey(std::string key)
{
    if (!m_isPlain && key == m_text) return;
    m_text = std::move(key);
    m_isPlain = false;
    MarkTextChanged();
}

void Label::MarkTextChanged()
{
    m_isTextStale = true;
    MarkChanged();
    if (IsRunning()) Layout::NoteChange(Owner());
}

void Label::SetStyle(const TextStyle& style)
{
    if (style == m_style) return;
    m_style = style;
    MarkTextChanged();
}

TextLayout Label::Arranged(std::string_view text) const { return {text, m_style, GetRect().LocalRect()}; }

std::vector<uint32_t> Label::LineStarts(std::string_view text) const
{
    const TextLayout layout = Arranged(text);
    std::vector<uint32_t> starts;
    // These are places in the given text, while m_first counts in the list of letters.
    for (const TextLayout::Line& line : layout.Lines()) starts.push_back(line.m_source);
    return starts;
}

Vector2 Label::PreferredSize(std::string_view text) const
{
    TextStyle style = m_style;
    style.m_smallest = 0;
    // The height is taken with the label's own wrapping and present width, so the width has to be
    // settled before the height is measured. The width comes from a second layout without
    // wrapping.
    const float height = TextLayout(text, style, GetRect().LocalRect()).Size().y;
    style.m_isWrapped = false;
    return {TextLayout(text, style, {}).Size().x, height};
}

// Writes one axis alone, so that measuring the height keeps the width found earlier.
void Label::Measure(eAxis axis) { Along(axis, m_preferred) = Along(axis, PreferredSize(Text())); }

LayoutSizes Label::Sizes(eAxis axis) const { return {0, Along(axis, m_preferred), -1}; }

void Label::Populate(UiMesh& mesh)
{
    const TextLayout layout = Arranged(Text());
    LetterLook look{.m_pixelsPerUnit = mesh.m_pixelsPerUnit};
    // OutlineEffect leaves letters out of its copies, so the outline has to be handed to the font
    // here. One that isn't running counts as none.
    if (const Ref<OutlineEffect> outline = Get<OutlineEffect>(); outline && outline->IsRunning()) {
        look.m_outline = outline->Width();
        look.m_outlineColor = outline->GetColor();
    }
    for (const TextLayout::Line& line : layout.Lines()) {
        for (uint32_t i = line.m_first; i < line.m_first + line.m_count; ++i) {
            const TextLayout::Letter& letter = layout.Letters()[i];
            // Marks where this letter's vertices begin, so that the slant below moves no others.
            const size_t before = mesh.m_vertices.size();
            look.m_size = letter.m_size;
            look.m_color = letter.m_color * m_color;
            const Vector2 start = line.m_start + Vector2{letter.m_x, 0};
            TextLayout::FontOf(letter.m_isBold).AddLetter(mesh.m_vertices, letter.m_code, start, look);
            constexpr float SLANT = 0.2f;
            // Slants around the letter's start: a corner 10 above it moves 2 to the right, one 5
            // below it moves 1 to the left.
            for (size_t corner = before; letter.m_isItalic && corner < mesh.m_vertices.size(); ++corner)
                mesh.m_vertices[corner].m_position.x += (mesh.m_vertices[corner].m_position.y - start.y) * SLANT;
        }
    }
}

// The text and its two flags are given as fields, without SetText or SetKey. The stale flag starts
// as true, so the first call of Text takes them in.
const bool Label::g_described =
    Describe<Label>("Label")
        .Set<&Label::m_text>("text")
        .Set<&Label::m_isPlain>("plain")
        .Set<&Label::m_isUpper>("upper")
        .Property<&Label::Part<&TextStyle::m_size>, &Label::SetPart<&TextStyle::m_size>>("size")
        .Property<&Label::Part<&TextStyle::m_smallest>, &Label::SetPart<&TextStyle::m_smallest>>("smallest")
        .Property<&Label::Part<&TextStyle::m_anchor>, &Label::SetPart<&TextStyle::m_anchor>>("anchor")
        .Property<&Label::Part<&TextStyle::m_isBold>, &Label::SetPart<&TextStyle::m_isBold>>("bold")
        .Property<&Label::Part<&TextStyle::m_isWrapped>, &Label::SetPart<&TextStyle::m_isWrapped>>("wrap")
        .Property<&Label::Part<&TextStyle::m_hasMarkup>, &Label::SetPart<&TextStyle::m_hasMarkup>>("markup")
        .Property<&Label::Part<&TextStyle::m_lineSpacing>, &Label::SetPart<&TextStyle::m_lineSpacing>>("spacing");

}
