#pragma once
// Lengths of texts are counted in units of UTF-16, as the server counts them: a letter beyond the first 65,536, such as an emoji, is two.
#include <cstdint>
#include <string>
#include <string_view>

class StringExtensions {
public:
    static int Length(std::string_view value);
    static std::string Truncate(std::string_view value, int maxLength); // a letter that would be cut in two goes
    static std::string StripEmojis(std::string_view message);           // and every other letter of two units
    static std::string KeepWordLetters(std::string_view value);         // letters and digits of any script, and "_"
};
