#include "foundation/text/Locale.h"
#include "engine/storage/Preferences.h"
#include "foundation/Assert.h"

namespace ZT {

static constexpr std::string_view OVERRIDE = "LanguageOverride";

static const engine::WorldLocal<Locale::Languages> g_languages;

std::string Locale::GetLanguageRaw()
{
    const std::string chosen = engine::Preferences::Current().GetText(OVERRIDE);
    return chosen.empty() ? "en" : chosen;
}

std::string Locale::GetLanguage()
{
    const std::string language = GetLanguageRaw();
    return std::ranges::count(g_languages->m_codes, language) ? language : "en";
}

void Locale::SetLanguage(const std::string& langCode) { engine::Preferences::Current().SetText(OVERRIDE, langCode); }

void Locale::SetSupportedLanguages(std::vector<std::string> languages, std::vector<std::string> languageNames)
{
    Assert::Test(languages.size() == languageNames.size(), "supported languages and names need to match");
    *g_languages = {std::move(languages), std::move(languageNames)};
}

const std::vector<std::string>& Locale::SUPPORTED_LANGUAGES() { return g_languages->m_codes; }
const std::vector<std::string>& Locale::LANGUAGE_NAMES() { return g_languages->m_names; }

std::string Locale::GetLanguageName()
{
    const auto& [codes, names] = *g_languages;
    const std::string language = GetLanguage();
    const size_t place = size_t(std::ranges::find(codes, language) - codes.begin());
    if (place == codes.size()) return codes.empty() ? language : codes.front();
    return place < names.size() ? names[place] : language;
}

CultureInfo Locale::GetCultureInfo()
{
    const std::string name = GetLanguage() + "-" + GetCountry();
    return CultureInfo::Exists(name) ? CultureInfo(name) : CultureInfo::Current();
}

}
