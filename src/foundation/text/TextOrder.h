#pragma once
// The order of texts as the player's language sorts them: "a", "B", "é", "f".
#include <string_view>

namespace ZT {

int CompareText(std::string_view a, std::string_view b); // below 0, 0 or above 0

}
