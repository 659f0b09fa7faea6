#include "server/http/HttpEncoder.h"
#include <fmt/format.h>

std::string HttpEncoder::UrlEncode(std::string_view text, bool path)
{
    constexpr std::string_view KEPT = "abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789-_.~", PATH = "/:";
    std::string encoded;
    for (const char letter : text) {
        if (KEPT.find(letter) != KEPT.npos || (path && PATH.find(letter) != PATH.npos))
            encoded += letter;
        else
            encoded += fmt::format("%{:02X}", uint8_t(letter));
    }
    return encoded;
}
