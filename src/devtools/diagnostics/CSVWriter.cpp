/*
 * Collects text cells in rows and joins them when the table is saved. Writes by heading look up
 * the column first, then go to the last row like writes by index.
 */
#include "devtools/diagnostics/CSVWriter.h"
#include "engine/storage/Files.h"
#include <algorithm>
#include <filesystem>
#include <fmt/ranges.h>
#include <stdexcept>

void CSVWriter::SetHeadings(const Row& headings)
{
    m_headings = headings;
    m_data.push_back(headings);
    // Without this row the first cells would overwrite the headings.
    NewRow();
}

size_t CSVWriter::IndexOf(std::string_view heading) const
{
    const auto found = std::ranges::find(m_headings, heading);
    if (found == m_headings.end()) throw std::invalid_argument(fmt::format("Failed to find heading {}", heading));
    return size_t(found - m_headings.begin());
}

std::string& CSVWriter::Cell(size_t index)
{
    if (m_data.empty()) NewRow();
    Row& row = m_data.back();
    // Writing index 3 into a row of one cell adds three, so 1 and 2 stay empty.
    if (row.size() <= index) row.resize(index + 1);
    return row[index];
}

std::string CSVWriter::ToText() const
{
    std::string text;
    for (const Row& row : m_data) text += fmt::format("{}\n", fmt::join(row, ", "));
    return text;
}

void CSVWriter::Save(const std::string& filename) const
{
    engine::MakeFolder(std::filesystem::path(filename).parent_path().string());
    engine::WriteFile(filename, ToText());
}
