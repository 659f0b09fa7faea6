#pragma once
// Letters of UTF-8 text.
#include <string>
#include <string_view>

namespace engine {

char32_t NextLetter(std::string_view& text); // reads one and moves on; U+FFFD for bytes that are none
void AppendLetter(std::string& text, char32_t letter);
std::string RepairText(std::string text); // with U+FFFD in place of bytes that are no letters
std::string_view Trimmed(std::string_view text, std::string_view blanks = " \t\r\n\v\f"); // without them at both ends
std::string LowerCase(std::string text); // of the letters A to Z only: for names, not for what players read

}
