#pragma once
// What data dictionaries hold, as the kinds that others need.
#include "engine/core/Value.h"
#include <map>
#include <string>

namespace ZT::ConversionUtils {

engine::Color ConvertToColor(const engine::Value& value); // a colour, or a list of four numbers; anything else throws a ValueError
std::map<std::string, std::string> ConvertDict(const engine::Value& object);

}
