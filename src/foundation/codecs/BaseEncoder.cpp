#include "foundation/codecs/BaseEncoder.h"
#include "foundation/Debug.h"
#include <algorithm>
#include <cctype>
#include <stdexcept>

namespace ZT {

std::string BaseEncoder::B36Encode(int32_t input)
{
    if (input < 0) Debug::LogError("B36Encode: input cannot be negative");
    std::string digits;
    for (; input > 0; input /= 36) digits += B36CharList[size_t(input % 36)];
    std::ranges::reverse(digits);
    return digits;
}

int32_t BaseEncoder::B36Decode(std::string_view input)
{
    uint32_t value = 0;
    for (char letter : input) {
        const size_t digit = B36CharList.find(char(std::toupper(uint8_t(letter))));
        if (digit == B36CharList.npos) throw std::invalid_argument("this is no number in base 36");
        value = value * 36 + uint32_t(digit);
    }
    return int32_t(value);
}

}
