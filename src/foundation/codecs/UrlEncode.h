#pragma once
#include <string>
#include <string_view>

namespace ZT {

// As a part of a web address: all but letters, digits, "-._~" and what else is kept as %XX.
std::string UrlEncode(std::string_view text, std::string_view alsoKept = {});

}
