#include "foundation/text/ByteReader.h"
#include "engine/content/TextFile.h"
#include "engine/core/Utf8.h"
#include "engine/storage/Files.h"

namespace ZT {

ByteReader::ByteReader(const engine::TextFile& asset) : ByteReader(asset.Text()) {}
ByteReader ByteReader::Open(const std::string& path) { return ByteReader(engine::ReadFile(path)); }

std::optional<std::string> ByteReader::ReadLine(bool skipEmptyLines)
{
    while (skipEmptyLines && canRead() && uint8_t(mBuffer[mOffset]) < ' ') ++mOffset;
    if (!canRead()) return {};
    const size_t end = std::min(mBuffer.find_first_of("\r\n", mOffset), mBuffer.size());
    std::string line = engine::RepairText(mBuffer.substr(mOffset, end - mOffset));
    mOffset = end + 1;
    return line;
}

static void BreakLines(std::string& text) // the two characters "\n" stand for a line break
{
    for (size_t at = 0; (at = text.find("\\n", at)) != text.npos; ++at) text.replace(at, 2, "\n");
}

std::unordered_map<std::string, std::string> ByteReader::ReadDictionary()
{
    std::unordered_map<std::string, std::string> entries;
    while (const std::optional<std::string> line = ReadLine()) {
        const size_t keyEnd = line->find('='), start = line->find_first_not_of('=', keyEnd);
        if (line->starts_with("//") || keyEnd == 0 || start == line->npos) continue; // a missing sign leaves no start either
        std::string text(engine::Trimmed(std::string_view(*line).substr(start)));
        BreakLines(text);
        entries[std::string(engine::Trimmed(std::string_view(*line).substr(0, keyEnd)))] = std::move(text);
    }
    return entries;
}

std::string ByteReader::TakeQuoted(std::string& line, size_t& at)
{
    std::string field;
    for (++at;; ++at) {
        if (at >= line.size()) {
            const auto next = ReadLine(false);
            if (!next) return field;
            line += "\n" + *next;
        }
        if (line[at] == '"' && !std::string_view(line).substr(++at).starts_with('"')) return field;
        field += line[at];
    }
}

std::optional<std::vector<std::string>> ByteReader::ReadCSV()
{
    std::optional<std::string> line = ReadLine();
    if (!line) return {};
    std::vector<std::string> fields;
    for (size_t at = 0; at < line->size(); ++at) {
        std::string field;
        if ((*line)[at] == '"') field = TakeQuoted(*line, at);
        const size_t end = std::min(line->find(',', at), line->size());
        if (field.empty()) field = line->substr(at, end - at);
        BreakLines(field);
        fields.push_back(std::move(field));
        at = end;
    }
    return fields;
}

}
