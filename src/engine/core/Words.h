#pragma once
// Reading the simple kinds of fields from the text of a content file. Each answers whether the whole text was of that kind.
#include "engine/core/Vectors.h"
#include <cstdint>
#include <string>
#include <string_view>

namespace engine {

class Value;

bool NextWord(std::string_view& text, std::string_view& word, char separator = ' '); // takes the first word off the text

bool ReadText(std::string_view text, bool& value); // "true" or "false"
bool ReadText(std::string_view text, int& value);
bool ReadText(std::string_view text, uint32_t& value);
bool ReadText(std::string_view text, uint8_t& value);
bool ReadText(std::string_view text, int64_t& value);
bool ReadText(std::string_view text, float& value);
bool ReadText(std::string_view text, double& value);
bool ReadText(std::string_view text, std::string& value);
bool ReadText(std::string_view text, Vector2& value); // "1 2", in a list "1,2"
bool ReadText(std::string_view text, Vector3& value); // one number stands for all three
bool ReadText(std::string_view text, Vector4& value);
bool ReadText(std::string_view text, Quaternion& value); // Euler angles
bool ReadText(std::string_view text, Color& value);      // "#RRGGBB" or "#RRGGBBAA"
bool ReadText(std::string_view text, Rect& value);       // "x y width height"
bool ReadText(std::string_view text, Value& value);      // stays text

// How such a text looks, for the error about another one; only kinds that are hard to guess have it.
template <class T> constexpr const char* TEXT_FORM = nullptr;
template <> inline constexpr const char* TEXT_FORM<bool> = "true, false";
template <> inline constexpr const char* TEXT_FORM<Color> = "#RRGGBB, #RRGGBBAA";

}
