#pragma once
#include <optional>
#include <string>
#include <string_view>

namespace ZT {

std::optional<std::string> Gunzip(std::string_view packed); // none when it is no gzip, is damaged, or would become too large

}
