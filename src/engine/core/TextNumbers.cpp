#include "engine/core/TextNumbers.h"
#include "engine/core/Utf8.h"
#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstdlib>

namespace engine {

// Without blanks and a leading plus sign; none unless a digit or a point follows the sign.
static std::string_view Numeral(std::string_view text)
{
    text = Trimmed(text);
    if (text.starts_with('+')) text.remove_prefix(1), text = text.starts_with('-') ? std::string_view() : text;
    const size_t digits = text.starts_with('-');
    const bool number = text.size() > digits && (text[digits] == '.' || (text[digits] >= '0' && text[digits] <= '9'));
    return number ? text : std::string_view();
}

template <class T> static std::optional<T> Parse(std::string_view text)
{
    text = Numeral(text);
    T value;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    if (text.empty() || end != text.data() + text.size()) return {};
    if (error == std::errc()) return value;
    if constexpr (std::is_floating_point_v<T>) // beyond the smallest number is 0, beyond the largest none
        if (std::abs(std::strtod(std::string(text).c_str(), nullptr)) < 1) return std::copysign(T(0), text[0] == '-' ? T(-1) : T(1));
    return {};
}

std::optional<int64_t> ParseInteger(std::string_view text) { return Parse<int64_t>(text); }
std::optional<float> ParseFloat(std::string_view text) { return Parse<float>(text); }
std::optional<double> ParseDouble(std::string_view text) { return Parse<double>(text); }

// The significant digits of a number, the first standing before the decimal point, without trailing zeros.
struct Digits {
    bool m_negative;
    int m_count = 0, m_exponent = 0;
    char m_digits[20];
};

template <class... P> static Digits DigitsOf(auto value, P... precision)
{
    char text[40];
    const char* end = std::to_chars(text, text + sizeof text, std::abs(value), std::chars_format::scientific, precision...).ptr;
    Digits digits{.m_negative = value < 0};
    const char* at = text;
    for (; *at != 'e'; ++at)
        if (*at != '.') digits.m_digits[digits.m_count++] = *at;
    while (digits.m_count > 1 && digits.m_digits[digits.m_count - 1] == '0') --digits.m_count;
    ++at;
    std::from_chars(at + (*at == '+'), end, digits.m_exponent);
    return digits;
}

// The same for numbers with up to six decimals, which most are, without the search for the nearest short decimal: when a whole number of
// millionths is this number, its digits are the ones. None otherwise.
template <class T> static std::optional<Digits> DigitsOfMillionths(T value, int mostDigits)
{
    const double millionths = std::nearbyint(std::abs(double(value)) * 1e6);
    if (!(millionths >= 1 && millionths < 1e15) || T(millionths / 1e6) != std::abs(value)) return {};
    Digits digits{.m_negative = value < 0};
    digits.m_count = int(std::to_chars(digits.m_digits, std::end(digits.m_digits), int64_t(millionths)).ptr - digits.m_digits);
    digits.m_exponent = digits.m_count - 1 - 6;
    while (digits.m_digits[digits.m_count - 1] == '0') --digits.m_count;
    return digits.m_count <= mostDigits ? std::optional(digits) : std::nullopt;
}

static void AppendFixed(std::string& text, const Digits& digits, int decimals)
{
    const auto digit = [&](int place) { // counted from the first digit
        return place >= 0 && place < digits.m_count ? digits.m_digits[place] : '0';
    };
    if (digits.m_negative) text += '-';
    const int whole = std::max(digits.m_exponent, 0);
    for (int i = whole; i >= -decimals; --i) {
        if (i == -1) text += '.';
        text += digit(digits.m_exponent - i);
    }
}

static void AppendGeneral(std::string& text, const Digits& digits, int precision)
{
    if (digits.m_exponent >= -4 && digits.m_exponent < precision)
        return AppendFixed(text, digits, std::max(digits.m_count - 1 - digits.m_exponent, 0));
    if (digits.m_negative) text += '-';
    text += digits.m_digits[0];
    if (digits.m_count > 1) text.append(1, '.').append(digits.m_digits + 1, size_t(digits.m_count) - 1);
    const int size = std::abs(digits.m_exponent);
    text += digits.m_exponent < 0 ? "E-" : "E+";
    if (size < 10) text += '0';
    text += std::to_string(size);
}

static std::string General(double value, int precision)
{
    if (std::isnan(value)) return "NaN";
    if (std::isinf(value)) return value < 0 ? "-Infinity" : "Infinity";
    std::string text;
    AppendGeneral(text, DigitsOf(value, precision - 1), precision);
    return text;
}

std::string NumberText(float value) { return General(double(value), 7); }
std::string NumberText(double value) { return General(value, 15); }

void AppendJsonNumber(std::string& text, double value)
{
    if (!std::isfinite(value)) {
        text += "null";
        return;
    }
    if (const std::optional<Digits> digits = DigitsOfMillionths(value, 15)) return AppendGeneral(text, *digits, 15);
    const Digits shortest = DigitsOf(value); // up to 15 digits are those that 15 would give, and 17 are those of 17
    if (shortest.m_count == 16)
        AppendGeneral(text, DigitsOf(value, 16), 17);
    else
        AppendGeneral(text, shortest, std::max(shortest.m_count, 15));
}

void AppendJsonNumber(std::string& text, float value)
{
    if (!std::isfinite(value)) {
        text += "null";
        return;
    }
    if (std::abs(value) >= 1e-3f && std::abs(value) < 1e7f) // where floats lie closer than numbers of 7 digits
        if (const std::optional<Digits> digits = DigitsOfMillionths(value, 7)) return AppendGeneral(text, *digits, 7);
    const size_t start = text.size();
    const Digits seven = DigitsOf(double(value), 6);
    int exponent = seven.m_exponent;
    AppendGeneral(text, seven, 7);
    float back = 0;
    std::from_chars(text.data() + start, text.data() + text.size(), back);
    if (back != value) {
        const Digits nine = DigitsOf(double(value), 8);
        exponent = nine.m_exponent;
        text.resize(start);
        AppendGeneral(text, nine, 9);
    }
    const size_t exponentAt = text.find('E', start);
    if (exponentAt == text.npos) return;
    // The places behind the point are counted from the length of the text, so a minus sign adds one.
    const int places = std::max(int(exponentAt - start) - 2, 0);
    text.resize(start);
    AppendFixed(text, seven, std::max(places - exponent, 0));
}

}
