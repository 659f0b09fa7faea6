#pragma once
#include <string>
#include <string_view>

namespace ZT {

std::string UrlEncode(std::string_view text); // as a part of a web address: all but letters, digits and "-._~" as %XX

}
