#pragma once
// Rows of a table. Whoever holds one keeps it when a newer copy of the table replaces the list.
#include <functional>
#include <memory>
#include <stdexcept>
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

// A row that the data can't do without.
template <class T> const T& NeedRow(const std::shared_ptr<const T>& row)
{
    if (!row) throw std::out_of_range("a table lacks a row that others need");
    return *row;
}
