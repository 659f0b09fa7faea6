#include "foundation/text/FormatText.h"
#include "engine/core/TextNumbers.h"
#include <fmt/format.h>

namespace ZT {

namespace {

struct NumberForm {
    int m_integerDigits = 1, m_decimals = 0, m_optionalDecimals = 0;
    bool m_isGrouped = false;
};

std::string WithThousandsApart(std::string digits)
{
    for (int i = int(digits.size()) - 3; i > 0; i -= 3) digits.insert(size_t(i), ",");
    return digits;
}

std::string FormatNumber(double number, const NumberForm& form)
{
    const int decimals = form.m_decimals + form.m_optionalDecimals;
    std::string text = fmt::format("{:.{}f}", std::abs(number), decimals);
    const size_t point = std::min(text.find('.'), text.size());
    std::string whole = text.substr(0, point), fraction = text.substr(point);
    for (int i = 0; i < form.m_optionalDecimals && fraction.ends_with('0'); ++i) fraction.pop_back();
    if (fraction == ".") fraction.clear();
    if (form.m_integerDigits == 0 && whole == "0") whole.clear();
    if (int(whole.size()) < form.m_integerDigits) whole.insert(0, size_t(form.m_integerDigits) - whole.size(), '0');
    if (form.m_isGrouped) whole = WithThousandsApart(whole);
    text = whole + fraction;
    return number < 0 && text.find_first_of("123456789") != text.npos ? "-" + text : text;
}

std::optional<NumberForm> ReadPlaces(std::string_view form) // "0,0.0#"
{
    if (form.find_first_not_of("0#,.") != form.npos || form.find_first_of("0#") == form.npos) return {};
    const size_t point = std::min(form.find('.'), form.size());
    const std::string_view whole = form.substr(0, point), fraction = form.substr(point);
    return NumberForm{int(std::ranges::count(whole, '0')), int(std::ranges::count(fraction, '0')), int(std::ranges::count(fraction, '#')),
                      whole.find(',') != whole.npos};
}

std::string FormatValue(const engine::Value& value, std::string_view form)
{
    if (form.empty() || !value.IsNumber()) return value.ToText();
    if (const auto places = ReadPlaces(form)) return FormatNumber(value.AsDouble(), *places);
    const std::optional<int64_t> asked = engine::ParseInteger(form.substr(1));
    if (form.size() > 1 && (!asked || *asked < 0 || *asked > 99)) return value.ToText();
    const int digits = int(asked.value_or(0)), decimals = int(asked.value_or(2));
    switch (form[0]) {
    case 'D':
    case 'd': return FormatNumber(value.AsDouble(), {std::max(digits, 1)});
    case 'X': return fmt::format("{:0{}X}", value.AsInt(), digits);
    case 'x': return fmt::format("{:0{}x}", value.AsInt(), digits);
    case 'F':
    case 'f': return FormatNumber(value.AsDouble(), {1, decimals});
    case 'N':
    case 'n': return FormatNumber(value.AsDouble(), {1, decimals, 0, true});
    default: return value.ToText();
    }
}

// The inside of a pair of braces: "1", "1,8" (at least 8 wide, or -8 with the blanks behind) or "1:00".
std::optional<std::string> FillPlace(std::string_view place, std::span<const engine::Value> values)
{
    const size_t colon = std::min(place.find(':'), place.size());
    const std::string_view head = place.substr(0, colon), form = place.substr(std::min(colon + 1, place.size()));
    const size_t comma = std::min(head.find(','), head.size());
    const std::optional<int64_t> number = engine::ParseInteger(head.substr(0, comma));
    const std::optional<int64_t> width = comma < head.size() ? engine::ParseInteger(head.substr(comma + 1)) : 0;
    if (!number || *number < 0 || size_t(*number) >= values.size() || !width || std::abs(*width) > 999) return {};
    const std::string text = FormatValue(values[size_t(*number)], form);
    return *width < 0 ? fmt::format("{:<{}}", text, -*width) : fmt::format("{:>{}}", text, *width);
}

}

std::string FormatText(std::string_view format, std::span<const engine::Value> values)
{
    std::string result;
    for (size_t i = 0; i < format.size(); ++i) {
        const char letter = format[i];
        if ((letter == '{' || letter == '}') && format.substr(i + 1).starts_with(letter)) {
            result += letter;
            ++i;
            continue;
        }
        const size_t end = letter == '{' ? format.find('}', i) : format.npos;
        const auto filled = end == format.npos ? std::nullopt : FillPlace(format.substr(i + 1, end - i - 1), values);
        result += filled ? *filled : std::string(1, letter);
        if (filled) i = end;
    }
    return result;
}

}
