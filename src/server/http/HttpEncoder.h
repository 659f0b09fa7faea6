#pragma once
#include <string>
#include <string_view>

class HttpEncoder {
public:
    static std::string UrlEncode(std::string_view text, bool path = false); // a path keeps its "/" and ":"
};
