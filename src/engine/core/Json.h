#pragma once
// JSON text to a tree of values and back.
#include "engine/core/Value.h"

namespace engine {

// A numeral without a decimal point is a 64-bit integer (1e3 is 1000) unless it has a fraction or is too large; all others are doubles.
// Characters behind the top value are ignored.
// Null when the text is empty or invalid, or nested deeper than 512 levels. `stoppedAt` receives the place behind the top value, or that of
// the fault.
Value ReadJson(const std::string& text, size_t* stoppedAt = nullptr);

// No blanks, keys in their order, ASCII only. Colours and vectors are lists of their numbers, references and records null. Throws
// ValueError when nested deeper than 512 levels.
std::string WriteJson(const Value& value);

}
