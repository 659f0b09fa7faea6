/*
 * Turns a map of integers, floats and texts into length-prefixed text and back, and keeps it in a
 * file. Write packs the whole map in one go. Read loads the whole file and lets Unpacker cut it up
 * from the front, where the first failed expectation ends the attempt. Read also notes when an
 * existing file couldn't be opened, and Write then refuses, so Read has to come first for that
 * guard to work.
 */
#include "engine/storage/StoredValues.h"
#include "engine/core/Log.h"
#include <fmt/format.h>
#include <stdexcept>
#include <system_error>

// The file: "values 1 <count>", then for each value "<kind> <length of key> <length of text>", and key and text on a line of their own.
// Lengths make room for any character, and a cut-off file shows.

namespace engine {

static constexpr std::string_view HEAD = "values 1 ";

static std::string PackValues(const StoredValues& values)
{
    std::string packed = fmt::format("{}{}\n", HEAD, values.size());
    std::string number;
    for (const auto& [key, value] : values) {
        char kind = 't';
        std::string_view text = value.AsText();
        if (!value.IsText()) {
            const bool isFloat = value.Kind() == eKind::Float;
            kind = isFloat ? 'f' : 'i';
            // The text is only a view, so the digits live in number, which outlasts this block.
            // Going through float keeps them short: 0.1 is written as 0.1 and not as
            // 0.10000000149011612.
            text = number = isFloat ? fmt::format("{}", float(value.AsDouble())) : fmt::format("{}", value.AsInt());
        }
        // The integer 3 under the key lives gives "i 5 1" and on the next line "lives3".
        fmt::format_to(std::back_inserter(packed), "{} {} {}\n", kind, key.size(), text.size());
        packed.append(key).append(text).append("\n");
    }
    return packed;
}

namespace {

class Unpacker {
public:
    explicit Unpacker(std::string_view text) : m_text(text) {}
    StoredValues All()
    {
        Expect(Take(HEAD.size()) == HEAD);
        StoredValues values;
        for (size_t count = Number<size_t>(Until('\n')); count > 0; --count) {
            const std::string_view kind = Until(' ');
            const size_t keyLength = Number<size_t>(Until(' ')), textLength = Number<size_t>(Until('\n'));
            const std::string_view key = Take(keyLength), text = Take(textLength);
            Expect(Take(1) == "\n");
            // Of two entries with the same key the first one stays, as emplace doesn't replace.
            values.emplace(key, Make(kind, text));
        }
        Expect(m_text.empty());
        return values;
    }

private:
    static void Expect(bool isTrue)
    {
        if (!isTrue) throw std::runtime_error("damaged");
    }
    static Value Make(std::string_view kind, std::string_view text)
    {
        if (kind == "i") return Number<int>(text);
        if (kind == "f") return Number<float>(text);
        Expect(kind == "t");
        return text;
    }
    template <class T> static T Number(std::string_view text)
    {
        T number{};
        const char* end = text.data() + text.size();
        const auto [stop, error] = std::from_chars(text.data(), end, number);
        // The whole text has to be a number: "12x" stops at the x and fails, and so do an empty
        // text and a number too large for T.
        Expect(stop == end && error == std::errc());
        return number;
    }
    std::string_view Take(size_t length)
    {
        Expect(length <= m_text.size());
        const std::string_view taken = m_text.substr(0, length);
        m_text.remove_prefix(length);
        return taken;
    }
    std::string_view Until(char end)
    {
        const size_t length = m_text.find(end);
        Expect(length != m_text.npos);
        const std::string_view taken = Take(length);
        // Drops the end character itself, which is not part of the result.
        Take(1);
        return taken;
    }
    std::string_view m_text;
};

}

StoredValues ValuesFile::Read()
{
    std::string packed;
    try {
        packed = ReadFile(m_path);
    } catch (const std::system_error& error) {
        // A missing file is an ordinary start and leaves writing allowed; another system error
        // blocks it.
        m_isUnread = error.code() != std::errc::no_such_file_or_directory;
        if (m_isUnread) LogError("{} can't be read now, so nothing will be written there: {}", m_path, error.what());
        return {};
    }
    try {
        return Unpacker(packed).All();
    } catch (const std::exception& exception) {
        LogError("{} makes no sense and is kept as {}: {}", m_path, PutAside(m_path), exception.what());
        return {};
    }
}

void ValuesFile::Write(const StoredValues& values, eWrite write) const
{
    if (m_isUnread) throw std::runtime_error(m_path + " could not be read");
    WriteFile(m_path, PackValues(values), write);
}

}
