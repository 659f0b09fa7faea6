#include "engine/core/Words.h"
#include "engine/core/Value.h"

namespace engine {

bool NextWord(std::string_view& text, std::string_view& word, char separator)
{
    while (separator == ' ' && !text.empty() && (text.front() == ' ' || text.front() == '\n' || text.front() == '\t'))
        text.remove_prefix(1);
    if (text.empty()) return false;
    const size_t end = separator == ' ' ? text.find_first_of(" \n\t") : text.find(separator);
    word = text.substr(0, end);
    text.remove_prefix(std::min(word.size() + 1, text.size()));
    return true;
}

template <class T> static bool ReadNumber(std::string_view text, T& value)
{
    if (text.starts_with('+')) text.remove_prefix(1);
    const auto read = std::from_chars(text.data(), text.data() + text.size(), value);
    return read.ec == std::errc() && read.ptr == text.data() + text.size();
}

template <size_t COUNT> static bool ReadNumbers(std::string_view text, float (&values)[COUNT])
{
    size_t count = 0;
    for (std::string_view word; NextWord(text, word); ++count)
        if (count == COUNT || !ReadNumber(word, values[count])) return false;
    return count == COUNT;
}

bool ReadText(std::string_view text, bool& value)
{
    value = text == "true";
    return value || text == "false";
}
bool ReadText(std::string_view text, int& value) { return ReadNumber(text, value); }
bool ReadText(std::string_view text, uint32_t& value) { return ReadNumber(text, value); }
bool ReadText(std::string_view text, uint8_t& value) { return ReadNumber(text, value); }
bool ReadText(std::string_view text, int64_t& value) { return ReadNumber(text, value); }
bool ReadText(std::string_view text, float& value) { return ReadNumber(text, value); }
bool ReadText(std::string_view text, double& value) { return ReadNumber(text, value); }
bool ReadText(std::string_view text, std::string& value)
{
    value = text;
    return true;
}

bool ReadText(std::string_view text, Vector2& value)
{
    float numbers[2];
    const size_t comma = text.find(',');
    if (comma != std::string_view::npos) // in lists, where blanks part the items
        return ReadNumber(text.substr(0, comma), value.x) && ReadNumber(text.substr(comma + 1), value.y);
    if (!ReadNumbers(text, numbers)) return false;
    value = {numbers[0], numbers[1]};
    return true;
}

bool ReadText(std::string_view text, Vector3& value)
{
    float numbers[3];
    if (float all; ReadNumber(text, all)) {
        value = {all, all, all};
        return true;
    }
    if (!ReadNumbers(text, numbers)) return false;
    value = {numbers[0], numbers[1], numbers[2]};
    return true;
}

bool ReadText(std::string_view text, Vector4& value)
{
    float numbers[4];
    if (!ReadNumbers(text, numbers)) return false;
    value = {numbers[0], numbers[1], numbers[2], numbers[3]};
    return true;
}

bool ReadText(std::string_view text, Quaternion& value)
{
    Vector3 degrees;
    if (!ReadText(text, degrees)) return false;
    value = Quaternion::Euler(degrees);
    return true;
}

bool ReadText(std::string_view text, Color& value)
{
    if (!text.starts_with('#') || (text.size() != 7 && text.size() != 9)) return false;
    uint32_t bits = 0;
    const auto read = std::from_chars(text.data() + 1, text.data() + text.size(), bits, 16);
    if (read.ec != std::errc() || read.ptr != text.data() + text.size()) return false;
    if (text.size() == 7) bits = bits << 8 | 255;
    value = {float(bits >> 24) / 255, float(bits >> 16 & 255) / 255, float(bits >> 8 & 255) / 255, float(bits & 255) / 255};
    return true;
}

bool ReadText(std::string_view text, Rect& value)
{
    float numbers[4];
    if (!ReadNumbers(text, numbers)) return false;
    value = {numbers[0], numbers[1], numbers[2], numbers[3]};
    return true;
}

bool ReadText(std::string_view text, Value& value)
{
    value = text;
    return true;
}

}
