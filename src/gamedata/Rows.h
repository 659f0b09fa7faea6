#pragma once
// Rows of a table. Whoever holds one keeps it when a newer copy of the table replaces the list.
#include <functional>
#include <memory>
#include <string_view>
#include <vector>

template <class T> using Rows = std::vector<std::shared_ptr<const T>>;

// The first row, or other shared record, whose field or method gives that value; none when there is none.
template <class T, class Field, class V>
std::shared_ptr<T> FindRow(const std::vector<std::shared_ptr<T>>& rows, Field field, const V& value)
{
    for (const auto& row : rows)
        if (std::invoke(field, *row) == value) return row;
    return nullptr;
}

[[noreturn]] void ThrowMissingRow(std::string_view table, std::string_view id);
[[noreturn]] void ThrowUnknownRow(std::string_view table, std::string_view id, const std::vector<std::string_view>& known);

// A row that the data can't do without. T::TABLE tells where it is looked for: "hero/heroes" is the list "heroes" of hero.json.
template <class T> const T& NeedRow(const std::shared_ptr<const T>& row, std::string_view id)
{
    if (!row) ThrowMissingRow(T::TABLE, id);
    return *row;
}

// The row that somebody asks for by its name. Who errs hears which there are.
template <class T> const T& ChooseRow(const Rows<T>& rows, std::string_view id)
{
    if (const auto row = FindRow(rows, &T::m_id, id)) return *row;
    std::vector<std::string_view> known;
    for (const auto& row : rows) known.push_back(row->m_id);
    ThrowUnknownRow(T::TABLE, id, known);
}
