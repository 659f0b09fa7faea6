/*
 * Holds for each world the function that turns keys into texts, and the language for upper case.
 * SetSource replaces both before it marks the labels, so that they look up their keys in the new
 * source.
 */
#include "engine/ui/Texts.h"
#include "engine/core/World.h"
#include "engine/ui/graphics/Label.h"
#include <unicode/locid.h>
#include <unicode/unistr.h>

namespace engine {

struct TextSource {
    Texts::Source m_source;
    std::string m_language = "en";
};
static const WorldLocal<TextSource> g_texts;

void Texts::SetSource(Source source, std::string language)
{
    *g_texts = {std::move(source), std::move(language)};
    for (const Ref<Label>& label : World::Current().FindAll<Label>(true)) label->MarkTextChanged();
}

std::string Texts::Get(const std::string& key) { return g_texts->m_source ? g_texts->m_source(key) : key; }

std::string Texts::ToUpper(const std::string& text)
{
    std::string upper;
    // ICU follows the language: in Turkish a small i becomes a dotted capital.
    icu::UnicodeString::fromUTF8(text).toUpper(icu::Locale(g_texts->m_language.c_str())).toUTF8String(upper);
    return upper;
}

}
