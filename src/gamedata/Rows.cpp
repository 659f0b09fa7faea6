#include "gamedata/Rows.h"
#include <fmt/ranges.h>
#include <stdexcept>

void ThrowMissingRow(std::string_view table, std::string_view id)
{
    throw std::out_of_range(fmt::format("the table {} lacks the row \"{}\"", table, id));
}

void ThrowUnknownRow(std::string_view table, std::string_view id, const std::vector<std::string_view>& known)
{
    throw std::invalid_argument(fmt::format("The table {} has no row \"{}\". It has {}.", table, id, fmt::join(known, ", ")));
}
