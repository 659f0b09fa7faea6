#pragma once
// Texts with numbered places for values: "{0} of {1:00}". Numbers can carry a form: as many digits as there are zeros ("00", "0.00", "0,0"
// with thousands apart), or D, X, F and N with a count of digits. "{{" and "}}" stand for single braces.
#include "engine/core/Value.h"
#include <span>

namespace ZT {

// A place that makes no sense, or has no value, stays as it is: texts come from outside too.
std::string FormatText(std::string_view format, std::span<const engine::Value> values);

}
