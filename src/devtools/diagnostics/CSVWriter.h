#pragma once
// A table that grows row by row and is written as a file: cells joined by ", ", as they stand. The last row is the one being filled.
//
//     CSVWriter table;
//     table.SetHeadings({"ID", "DAMAGE"});
//     table.SetColumn("DAMAGE", 31.5f);
//     table.NewRow();
#include <fmt/format.h>
#include <string>
#include <string_view>
#include <vector>

class CSVWriter {
public:
    using Row = std::vector<std::string>;

    void SetHeadings(const Row& headings); // before anything else
    void NewRow() { m_data.emplace_back(); }
    template <class T> void SetRow(const std::vector<T>& values)
    {
        NewRow();
        for (const T& value : values) m_data.back().push_back(Text(value));
    }
    void DeleteRow() { m_data.pop_back(); }
    template <class T> void SetColumn(size_t index, const T& value) { Cell(index) = Text(value); }
    template <class T> void SetColumn(std::string_view heading, const T& value)
    {
        SetColumn(IndexOf(heading), value);
    } // unknown ones throw
    template <class T> void SetColumns(size_t index, const std::vector<T>& values) // those from there on make room
    {
        Cell(index);
        Row texts;
        for (const T& value : values) texts.push_back(Text(value));
        m_data.back().insert(m_data.back().begin() + ptrdiff_t(index), texts.begin(), texts.end());
    }
    const Row& LastRow() const { return m_data.back(); }
    std::string ToText() const;
    void Save(const std::string& filename) const; // with the folders above it; throws when it can't

private:
    static std::string Text(int value) { return fmt::format("{}", value); }
    static std::string Text(float value) { return fmt::format("{:.7g}", value); }
    static std::string Text(std::string_view value) { return std::string(value); }
    size_t IndexOf(std::string_view heading) const;
    std::string& Cell(size_t index);
    Row m_headings;
    std::vector<Row> m_data; // the headings first
};
