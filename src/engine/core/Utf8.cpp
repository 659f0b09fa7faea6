#include "engine/core/Utf8.h"
#include <algorithm>
#include <cstdint>

namespace engine {

char32_t NextLetter(std::string_view& text)
{
    const auto at = [text](size_t i) { return i < text.size() ? uint8_t(text[i]) : uint8_t(0); };
    const uint8_t first = at(0);
    const size_t length = first < 0x80 ? 1 : first < 0xC2 ? 0 : first < 0xE0 ? 2 : first < 0xF0 ? 3 : first < 0xF5 ? 4 : 0;
    // The second byte rules out needlessly long forms, halves of pairs and what is beyond the last letter.
    const uint8_t lowest = first == 0xE0 ? 0xA0 : first == 0xF0 ? 0x90 : 0x80, highest = first == 0xED ? 0x9F : first == 0xF4 ? 0x8F : 0xBF;
    char32_t letter = length > 1 ? first & (0xFF >> (length + 1)) : first;
    size_t read = 1;
    for (; read < length; ++read) {
        const uint8_t next = at(read);
        if (next < (read == 1 ? lowest : 0x80) || next > (read == 1 ? highest : 0xBF)) break;
        letter = letter << 6 | (next & 0x3F);
    }
    text.remove_prefix(std::min(read, text.size()));
    return read == length ? letter : U'\uFFFD';
}

void AppendLetter(std::string& text, char32_t letter)
{
    if (letter < 0x80) {
        text += char(letter);
        return;
    }
    const int more = letter < 0x800 ? 1 : letter < 0x10000 ? 2 : 3;
    text += char((0xFF00 >> (more + 1)) | (letter >> (6 * more)));
    for (int i = more; i-- > 0;) text += char(0x80 | ((letter >> (6 * i)) & 63));
}

std::string RepairText(std::string text)
{
    if (std::ranges::all_of(text, [](char c) { return uint8_t(c) < 0x80; })) return text;
    std::string repaired;
    for (std::string_view rest = text; !rest.empty();) AppendLetter(repaired, NextLetter(rest));
    return repaired;
}

std::string_view Trimmed(std::string_view text, std::string_view blanks)
{
    const size_t start = text.find_first_not_of(blanks);
    return start == text.npos ? std::string_view() : text.substr(start, text.find_last_not_of(blanks) + 1 - start);
}

std::string LowerCase(std::string text)
{
    for (char& c : text)
        if (c >= 'A' && c <= 'Z') c = char(c + 32);
    return text;
}

}
