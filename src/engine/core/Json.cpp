#include "engine/core/Value.h"
#include <charconv>
#include <cmath>
#include <cstring>

namespace engine {

// A numeral with a decimal point is a double, any other a 64-bit integer: 1e3 is 1000. Null when out of range.
Value ReadNumeral(const char* text, const char* end)
{
    const bool point = std::memchr(text, '.', size_t(end - text));
    int64_t value;
    if (!point)
        if (auto read = std::from_chars(text, end, value); read.ec == std::errc() && read.ptr == end) return value;
    double number;
    if (std::from_chars(text, end, number).ec != std::errc()) { // too small becomes 0
        number = std::strtod(std::string(text, end).c_str(), nullptr);
        if (std::isinf(number)) return {};
    }
    if (point) return number;
    return std::abs(number) < 0x1p63 ? Value(int64_t(std::nearbyint(number))) : Value();
}

// Reads JSON text straight into values. The text ends with a zero, which no rule accepts, so the end needs no test of its own.
class JsonReader {
public:
    explicit JsonReader(const char* text, const char* end) : m_at(text), m_end(end) {}
    Value Read() { return ReadValue(0) ? std::move(m_stack[0]) : Value(); }

private:
    static constexpr int DEEPEST = 512;
    void SkipBlanks()
    {
        while (*m_at == ' ' || *m_at == '\n' || *m_at == '\r' || *m_at == '\t') ++m_at;
    }
    bool Skip(char c)
    {
        SkipBlanks();
        return *m_at == c && ++m_at;
    }
    bool Word(std::string_view word, Value value)
    {
        if (size_t(m_end - m_at) < word.size() || std::memcmp(m_at, word.data(), word.size())) return false;
        m_at += word.size();
        m_stack.Add(std::move(value));
        return true;
    }
    bool ReadValue(int depth)
    {
        SkipBlanks();
        switch (*m_at) {
        case '{': return depth < DEEPEST && ReadObject(depth + 1);
        case '[': return depth < DEEPEST && ReadList(depth + 1);
        case '"': return ReadText();
        case 't': return Word("true", true);
        case 'f': return Word("false", false);
        case 'n': return Word("null", nullptr);
        default: return ReadNumber();
        }
    }
    bool ReadObject(int depth)
    {
        ++m_at;
        const uint32_t first = m_stack.Size();
        if (!Skip('}')) {
            do {
                SkipBlanks();
                if (*m_at != '"' || !ReadText() || !Skip(':') || !ReadValue(depth)) return false;
            } while (Skip(','));
            if (!Skip('}')) return false;
        }
        Value object = Value::NewObject();
        const uint32_t count = m_stack.Size() - first;
        if (count) object.AsObject()->Take(m_stack.end() - count, count / 2);
        m_stack.Forget(count);
        m_stack.Add(std::move(object));
        return true;
    }
    bool ReadList(int depth)
    {
        ++m_at;
        const uint32_t first = m_stack.Size();
        if (!Skip(']')) {
            do
                if (!ReadValue(depth)) return false;
            while (Skip(','));
            if (!Skip(']')) return false;
        }
        Value list = Value::NewList();
        const uint32_t count = m_stack.Size() - first;
        if (count) list.AsList()->m_items.Take(m_stack.end() - count, count);
        m_stack.Forget(count);
        m_stack.Add(std::move(list));
        return true;
    }
    // A numeral with a decimal point is a double, any other a 64-bit integer: 1e3 is 1000.
    bool ReadNumber()
    {
        const char* start = m_at;
        const char* digits = start + (*start == '-');
        const char* at = digits;
        int64_t value = 0;
        while (*at >= '0' && *at <= '9') value = int64_t(uint64_t(value) * 10 + uint64_t(*at++ - '0'));
        if (at == digits || (*digits == '0' && at - digits > 1)) return false;
        if (*at != '.' && *at != 'e' && *at != 'E' && at - digits < 19) {
            m_at = at;
            m_stack.Add(*start == '-' ? -value : value);
            return true;
        }
        const bool point = *at == '.';
        if (point && !(*++at >= '0' && *at <= '9')) return false;
        while (*at >= '0' && *at <= '9') ++at;
        if (*at == 'e' || *at == 'E') {
            ++at;
            if (*at == '+' || *at == '-') ++at;
            if (!(*at >= '0' && *at <= '9')) return false;
            while (*at >= '0' && *at <= '9') ++at;
        }
        m_at = at;
        Value numeral = ReadNumeral(start, at);
        const bool read = !numeral.IsNull();
        m_stack.Add(std::move(numeral));
        return read;
    }
    bool ReadText()
    {
        const char* start = ++m_at;
        while (*m_at != '"' && *m_at != '\\' && uint8_t(*m_at) >= 32) ++m_at;
        if (*m_at == '"') {
            m_stack.Add(std::string_view(start, size_t(m_at++ - start)));
            return true;
        }
        std::string text(start, m_at);
        for (; *m_at != '"'; ++m_at) {
            if (uint8_t(*m_at) < 32) return false;
            if (*m_at != '\\') {
                text += *m_at;
                continue;
            }
            switch (*++m_at) {
            case '"':
            case '\\':
            case '/': text += *m_at; break;
            case 'b': text += '\b'; break;
            case 'f': text += '\f'; break;
            case 'n': text += '\n'; break;
            case 'r': text += '\r'; break;
            case 't': text += '\t'; break;
            case 'u':
                if (!ReadUnicode(text)) return false;
                break;
            default: return false;
            }
        }
        ++m_at;
        m_stack.Add(std::string_view(text));
        return true;
    }
    bool Hex(uint32_t& unit) // the four digits behind m_at, which ends on the last
    {
        unit = 0;
        for (int i = 0; i < 4; ++i) {
            const char c = *++m_at;
            const int digit = c >= '0' && c <= '9' ? c - '0' : (c | 32) >= 'a' && (c | 32) <= 'f' ? (c | 32) - 'a' + 10 : -1;
            if (digit < 0) return false;
            unit = unit * 16 + uint32_t(digit);
        }
        return true;
    }
    bool ReadUnicode(std::string& text)
    {
        uint32_t code, low;
        if (!Hex(code)) return false;
        if (code >= 0xD800 && code < 0xE000) { // a pair, or half of one: then the mark for a broken character
            const char* after = m_at;
            if (code < 0xDC00 && m_at[1] == '\\' && m_at[2] == 'u' && (m_at += 2, Hex(low)) && low >= 0xDC00 && low < 0xE000)
                code = 0x10000 + ((code - 0xD800) << 10) + (low - 0xDC00);
            else {
                code = 0xFFFD;
                m_at = after;
            }
        }
        if (code < 0x80)
            text += char(code);
        else {
            const int more = code < 0x800 ? 1 : code < 0x10000 ? 2 : 3;
            text += char((0xFF00 >> (more + 1)) | (code >> (6 * more)));
            for (int i = more; i-- > 0;) text += char(0x80 | ((code >> (6 * i)) & 63));
        }
        return true;
    }
    const char* m_at;
    const char* m_end;
    Packed<Value> m_stack;
};

Value ReadJson(const std::string& text) { return JsonReader(text.data(), text.data() + text.size()).Read(); }

}
