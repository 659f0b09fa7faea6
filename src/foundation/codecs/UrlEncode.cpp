#include "foundation/codecs/UrlEncode.h"
#include <fmt/format.h>

namespace ZT {

std::string UrlEncode(std::string_view text, std::string_view alsoKept)
{
    std::string encoded;
    for (const char c : text) {
        const bool isPlain = (c >= '0' && c <= '9') || (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z') ||
                             std::string_view("-._~").find(c) != std::string_view::npos || alsoKept.find(c) != std::string_view::npos;
        isPlain ? encoded += c : encoded += fmt::format("%{:02X}", uint8_t(c));
    }
    return encoded;
}

}
