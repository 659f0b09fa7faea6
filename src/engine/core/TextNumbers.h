#pragma once
// Numbers as text and back: one fixed format, whatever the language of the device.
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

// Blanks around the number are ignored; anything else makes it none, as does a number out of range.
std::optional<int64_t> ParseInteger(std::string_view text); // decimal digits with an optional sign
std::optional<float> ParseFloat(std::string_view text);
std::optional<double> ParseDouble(std::string_view text);

// The general form: no trailing zeros, an exponent as in 1E-05 when the number is below 0.0001 or has more places than digits.
std::string NumberText(float value);  // 7 significant digits
std::string NumberText(double value); // 15

// The form of JSON texts, from which the number reads back: a double gets 17 digits where 15 are not enough. A float gets 9 where 7 are
// not enough and never an exponent; where it would have one, only 7 of its digits are written. What is no number is written as null.
void AppendJsonNumber(std::string& text, float value);
void AppendJsonNumber(std::string& text, double value);

}
