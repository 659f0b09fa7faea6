#pragma once
// Reads text files from memory: string tables of one "KEY=text" a line, and records with commas.
#include <memory>
#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

namespace engine {
class TextFile;
}

namespace ZT {

class ByteReader {
public:
    explicit ByteReader(std::string bytes) : mBuffer(std::move(bytes)) {}
    explicit ByteReader(const engine::TextFile& asset);
    static ByteReader Open(const std::string& path); // a missing file throws

    bool canRead() const { return mOffset < mBuffer.size(); }
    std::optional<std::string> ReadLine(bool skipEmptyLines = true); // none at the end; what is skipped is every character below the blank
    std::unordered_map<std::string, std::string> ReadDictionary();   // of the remaining lines
    std::optional<std::vector<std::string>> ReadCSV();               // the next record; a quoted field may go on over several lines

private:
    std::string TakeQuoted(std::string& line, size_t& at); // adds the following lines that belong to it

    std::string mBuffer;
    size_t mOffset = 0;
};

}
