// What StringUtils lets a player type.
#include "foundation/text/StringExtensions.h"
#include "foundation/text/StringUtils.h"

namespace ZT {

static constexpr int LONGEST_NAME = 15;

static constexpr char16_t m_asciiBlackList[] = {
    0x00D7, 0x00F7, 0x02C6, 0x02DC, 0x2002, 0x2003, 0x2009, 0x200C, 0x200D, 0x200E, 0x200F, 0x2013, 0x2014, 0x2018, 0x2019, 0x201A,
    0x201C, 0x201D, 0x201E, 0x2020, 0x2021, 0x2022, 0x2026, 0x2030, 0x2032, 0x2033, 0x2039, 0x203A, 0x203E, 0x2044, 0x2190, 0x2191,
    0x2192, 0x2193, 0x2194, 0x21D0, 0x21D1, 0x21D2, 0x21D3, 0x21D4, 0x2200, 0x2202, 0x2203, 0x2205, 0x2207, 0x2208, 0x2209, 0x220B,
    0x220F, 0x2211, 0x2212, 0x2217, 0x221A, 0x221D, 0x221E, 0x2220, 0x2227, 0x2228, 0x2229, 0x222A, 0x222B, 0x2234, 0x223C, 0x2245,
    0x2248, 0x2260, 0x2261, 0x2264, 0x2265, 0x2282, 0x2283, 0x2284, 0x2286, 0x2287, 0x2295, 0x2297, 0x22A5, 0x22C5, 0x2660, 0x2663,
    0x2665, 0x2666, 0x2308, 0x2309, 0x230A, 0x2301, 0x2329, 0x232A, 0x20AC, 0x2122, 0x25CA};
static_assert(std::size(m_asciiBlackList) == 91);

static bool IsSurrogateOrNone(char32_t letter) // letters beyond the first 65,536 arrive as surrogates elsewhere
{
    return letter > 0xFFFD || (letter >= 0xD800 && letter <= 0xDFFF) || (letter >= 0xFDD0 && letter <= 0xFDEF);
}

static bool IsSign(char32_t letter) // of ASCII and the block after it, apart from "_"
{
    return (letter < '0' && letter != ' ' && letter != '-') || (letter >= ':' && letter <= '@') ||
           (letter >= '[' && letter <= '`' && letter != '_') || (letter >= '{' && letter <= 0xBF);
}

char32_t StringUtils::ValidateTextInput(const std::string& currentText, int, char32_t addedChar, int maxLength, bool allowPunctuation,
                                        bool allowInvalidChars)
{
    static constexpr std::u32string_view PUNCTUATION = U" !\"$&'+,-.=?";
    if (StringExtensions::Length(currentText) + (addedChar > 0xFFFF) >= maxLength) return 0;
    if (allowPunctuation && PUNCTUATION.find(addedChar) != PUNCTUATION.npos) return addedChar;
    if (IsSign(addedChar) || std::ranges::count(m_asciiBlackList, addedChar)) return 0;
    return !allowInvalidChars && IsSurrogateOrNone(addedChar) ? 0 : addedChar;
}

char32_t StringUtils::ValidateAccountCreationNameAndPassword(const std::string& currentText, int charIndex, char32_t addedChar)
{
    return ValidateTextInput(currentText, charIndex, addedChar, LONGEST_NAME, false, false);
}

char32_t StringUtils::ValidateChatMessage(const std::string&, int, char32_t addedChar)
{
    return IsSurrogateOrNone(addedChar) ? 0 : addedChar;
}

}
