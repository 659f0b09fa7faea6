#pragma once
// A text that is soon over, such as a key put together for one look-up. Its memory is kept for the next one.
#include "engine/core/Blocks.h"
#include "engine/core/Value.h"
#include <string>

namespace engine {

using BriefText = std::basic_string<char, std::char_traits<char>, FromBlocks<char>>;

inline BriefText BriefTextOf(const Value& value) // as Value::ToText
{
    return BriefText(value.IsText() ? value.AsText() : std::string_view(value.ToText()));
}

}
