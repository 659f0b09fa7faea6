#include "foundation/text/StringExtensions.h"
#include "engine/core/Utf8.h"
#include <unicode/uchar.h>

static int UnitsOf(char32_t letter) { return letter > 0xFFFF ? 2 : 1; }

int StringExtensions::Length(std::string_view value)
{
    int length = 0;
    while (!value.empty()) length += UnitsOf(engine::NextLetter(value));
    return length;
}

std::string StringExtensions::Truncate(std::string_view value, int maxLength)
{
    std::string_view rest = value;
    while (!rest.empty()) {
        const size_t kept = value.size() - rest.size();
        maxLength -= UnitsOf(engine::NextLetter(rest));
        if (maxLength < 0) return std::string(value.substr(0, kept));
    }
    return std::string(value);
}

std::string StringExtensions::StripEmojis(std::string_view message)
{
    std::string stripped;
    while (!message.empty())
        if (const char32_t letter = engine::NextLetter(message); UnitsOf(letter) == 1) engine::AppendLetter(stripped, letter);
    return stripped;
}

std::string StringExtensions::KeepWordLetters(std::string_view value)
{
    std::string kept;
    while (!value.empty()) {
        const char32_t letter = engine::NextLetter(value);
        if (letter == '_' || u_isalnum(UChar32(letter))) engine::AppendLetter(kept, letter);
    }
    return kept;
}
