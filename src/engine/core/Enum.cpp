#include "engine/core/Enum.h"
#include "engine/core/TextNumbers.h"
#include "engine/core/Utf8.h"
#include <algorithm>

namespace engine {

void EnumTable::Add(std::string_view& names, int32_t number)
{
    const size_t comma = std::min(names.find(','), names.size());
    m_entries.push_back({Trimmed(names.substr(0, comma)), number});
    names.remove_prefix(std::min(comma + 1, names.size()));
}

void EnumTable::Index()
{
    m_byNumber = m_entries;
    std::ranges::stable_sort(m_byNumber, {}, &Entry::m_number); // of several names for a number the first is used
    for (const Entry& entry : m_entries) m_byName.emplace(entry.m_name, entry.m_number);
}

std::string EnumTable::AllNames() const
{
    std::string names;
    for (const Entry& entry : m_entries) names.append(names.empty() ? "" : ", ").append(entry.m_name);
    return names;
}

std::string_view EnumTable::Name(int32_t number) const
{
    if (m_byNumber.empty()) return {};
    const int64_t guess = int64_t(number) - m_byNumber[0].m_number; // right at once when the numbers have no gaps
    if (guess >= 0 && guess < int64_t(m_byNumber.size()) && m_byNumber[size_t(guess)].m_number == number &&
        (guess == 0 || m_byNumber[size_t(guess) - 1].m_number != number))
        return m_byNumber[size_t(guess)].m_name;
    auto found = std::ranges::lower_bound(m_byNumber, number, {}, &Entry::m_number);
    return found != m_byNumber.end() && found->m_number == number ? found->m_name : std::string_view();
}

std::string EnumTable::Text(int32_t number) const
{
    const std::string_view name = Name(number);
    return name.empty() ? std::to_string(number) : std::string(name);
}

std::optional<int32_t> EnumTable::Number(std::string_view name) const
{
    auto found = m_byName.find(name);
    return found == m_byName.end() ? std::nullopt : std::optional(found->second);
}

std::optional<int32_t> EnumTable::Parse(std::string_view nameOrDigits) const
{
    if (auto number = Number(nameOrDigits)) return number;
    const std::optional<int64_t> digits = ParseInteger(nameOrDigits);
    return digits && *digits == int32_t(*digits) ? std::optional(int32_t(*digits)) : std::nullopt;
}

}
