#pragma once
#include <cstdint>
#include <string>
#include <string_view>

namespace ZT {

// Numbers in base 36, as in a player's short public code.
class BaseEncoder {
public:
    static constexpr std::string_view B36CharList = "0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZ";
    static std::string B36Encode(int32_t input);      // empty for 0, and for a negative number, which is logged
    static int32_t B36Decode(std::string_view input); // in either letter case; anything else throws
};

}
