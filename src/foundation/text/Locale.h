#pragma once
// The language that the game speaks, and the country and currency that it reports.
#include "foundation/text/CultureInfo.h"
#include <string>
#include <vector>

namespace ZT {

class Locale {
public:
    struct Languages {
        std::vector<std::string> m_codes{"en", "it", "de", "es", "fr", "ja", "ko", "zh", "ru", "pt", "zs"};
        std::vector<std::string> m_names{"English", "Italian", "German",     "Spanish",           "French", "Japanese", "Korean",
                                         "Chinese", "Russian", "Portuguese", "Simplified Chinese"};
    };
    static std::string GetLanguage();    // one of the supported codes; "zh" is Chinese in any script but the simplified one, "zs"
    static std::string GetLanguageRaw(); // whether supported or not
    static void SetLanguage(const std::string& langCode);
    static void SetSupportedLanguages(std::vector<std::string> languages, std::vector<std::string> languageNames);
    static const std::vector<std::string>& SUPPORTED_LANGUAGES();
    static const std::vector<std::string>& LANGUAGE_NAMES(); // in the order of the codes
    static std::string GetLanguageName();

    static std::string GetCountry() { return "--"; }
    static std::string GetNiceCountry() { return "United States"; }
    static std::string GetLocality(double, double) { return GetNiceCountry(); }
    static std::string GetCurrency() { return "USD"; }
    static std::string GetCurrencySymbol() { return "$"; }
    static CultureInfo GetCultureInfo();
};

}
