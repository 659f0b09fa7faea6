#include "engine/core/Json.h"
#include "engine/core/TextNumbers.h"
#include "engine/core/Utf8.h"
#include "engine/core/ValueNodes.h"
#include <charconv>
#include <cmath>
#include <cstring>

namespace engine {

static constexpr int DEEPEST = 512;

// For the numerals that the reader has no short way for. Without a decimal point a whole number in range is a 64-bit integer: 1e3 is 1000.
// The rest are doubles, so that 1E-05 and 1E+20, which the writer makes, keep their value. Null when beyond the range of doubles.
static Value ReadNumeral(std::string_view text)
{
    const bool hasPoint = text.find('.') != text.npos;
    if (hasPoint) {
        double number;
        if (std::from_chars(text.data(), text.data() + text.size(), number).ec == std::errc()) return number;
    } else if (const std::optional<int64_t> integer = ParseInteger(text))
        return *integer;
    const std::optional<double> number = ParseDouble(text);
    if (!number) return {};
    const bool isWhole = !hasPoint && std::abs(*number) < 0x1p63 && *number == std::nearbyint(*number);
    return isWhole ? Value(int64_t(*number)) : Value(*number);
}

static bool IsDigit(char c) { return c >= '0' && c <= '9'; }

// Reads JSON text straight into values. The text ends with a zero, which no rule accepts, so the end needs no test of its own.
class JsonReader {
public:
    explicit JsonReader(const std::string& text) : m_at(text.data()), m_end(text.data() + text.size()) {}
    Value Read() { return ReadValue(0) ? std::move(m_stack[0]) : Value(); }
    const char* At() const { return m_at; }

private:
    void SkipBlanks()
    {
        while (*m_at == ' ' || *m_at == '\n' || *m_at == '\r' || *m_at == '\t') ++m_at;
    }
    bool Skip(char c)
    {
        if (*m_at != c) SkipBlanks();
        return *m_at == c && ++m_at;
    }
    bool ReadWord(std::string_view word, Value value)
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
        case 't': return ReadWord("true", true);
        case 'f': return ReadWord("false", false);
        case 'n': return ReadWord("null", nullptr);
        default: return ReadNumber();
        }
    }
    // None for a large top value: it takes over the stack, for which the system needn't find new pages.
    static size_t Room(uint32_t first, uint32_t count) { return first || count < 10000 ? count : 0; }
    bool ReadObject(int depth)
    {
        ++m_at;
        const uint32_t first = m_stack.Size();
        if (!Skip('}')) {
            do
                if (!ReadKey() || !Skip(':') || !ReadValue(depth)) return false;
            while (Skip(','));
            if (!Skip('}')) return false;
        }
        const uint32_t count = m_stack.Size() - first;
        auto* node = Value::ObjectNode::New(Room(first, count) / 2);
        node->TakeLast(m_stack, count);
        m_stack.Add(Value(eKind::Object, node));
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
        const uint32_t count = m_stack.Size() - first;
        auto* node = Value::ListNode::New(Room(first, count));
        node->m_items.TakeLast(m_stack, count);
        m_stack.Add(Value(eKind::List, node));
        return true;
    }
    bool ReadNumber()
    {
        const char* start = m_at;
        const char* digits = start + (*start == '-');
        const char* at = digits;
        uint64_t value = 0;
        while (IsDigit(*at)) value = value * 10 + uint64_t(*at++ - '0');
        if (at == digits || (*digits == '0' && at - digits > 1)) return false;
        int64_t decimals = 0;
        if (*at == '.') {
            const char* point = at++;
            while (IsDigit(*at)) value = value * 10 + uint64_t(*at++ - '0');
            decimals = at - point - 1;
            if (!decimals) return false;
        }
        const bool hasExponent = (*at | 32) == 'e';
        if (hasExponent) {
            ++at;
            if (*at == '+' || *at == '-') ++at;
            if (!IsDigit(*at)) return false;
            while (IsDigit(*at)) ++at;
        }
        m_at = at;

        if (!hasExponent && at - digits < 19) {
            if (!decimals) {
                m_stack.Add(*start == '-' ? -int64_t(value) : int64_t(value));
                return true;
            }
            if (value < uint64_t(1) << 53) { // both are exact as doubles, and so the quotient is the nearest one
                static constexpr double POWERS[] = {1e0,  1e1,  1e2,  1e3,  1e4,  1e5,  1e6,  1e7,  1e8, 1e9,
                                                    1e10, 1e11, 1e12, 1e13, 1e14, 1e15, 1e16, 1e17, 1e18};
                const double number = double(value) / POWERS[decimals];
                m_stack.Add(*start == '-' ? -number : number);
                return true;
            }
        }
        Value numeral = ReadNumeral({start, at});
        if (numeral.IsNull()) return false;
        m_stack.Add(std::move(numeral));
        return true;
    }

    // Moves on to the next character of a text that is not to be taken as it stands.
    void SkipPlainText()
    {
        constexpr uint64_t ONES = ~uint64_t(0) / 255, HIGH = ONES * 128;
        const auto hasZero = [](uint64_t word) { return (word - ONES) & ~word & HIGH; }; // the lowest mark is right
        for (; m_end - m_at >= 8; m_at += 8) {
            uint64_t word;
            std::memcpy(&word, m_at, 8);
            const uint64_t control = (word - ONES * 32) & ~word & HIGH;
            if (const uint64_t marks = hasZero(word ^ ONES * '"') | hasZero(word ^ ONES * '\\') | control) {
                m_at += std::countr_zero(marks) / 8;
                return;
            }
        }
        while (*m_at != '"' && *m_at != '\\' && uint8_t(*m_at) >= 32) ++m_at;
    }
    // Records repeat their keys. A long one, which needs memory, is shared with the last that looked alike, unless the text turns out to
    // have ever new ones.
    void AddLongKey(std::string_view text)
    {
        if (m_newKeys == 500) {
            m_stack.Add(text);
            return;
        }
        uint64_t last;
        std::memcpy(&last, text.end() - 8, 8);
        Value& known = m_keys[((last ^ text.size()) * 0x9E3779B97F4A7C15u) >> 58];
        if (known.AsText() == text) {
            m_newKeys = 0;
        } else {
            ++m_newKeys;
            known = Value(text);
        }
        m_stack.Add(known);
    }
    bool ReadKey()
    {
        if (*m_at != '"') SkipBlanks();
        return *m_at == '"' && ReadText(true);
    }
    bool ReadText(bool isKey = false)
    {
        const char* start = ++m_at;
        SkipPlainText();
        if (*m_at == '"') {
            const std::string_view text(start, size_t(m_at++ - start));
            if (isKey && text.size() > 14)
                AddLongKey(text);
            else
                m_stack.Add(text);
            return true;
        }
        std::string text(start, m_at);
        while (*m_at != '"') {
            if (*m_at != '\\' || !ReadEscape(text)) return false;
            const char* plain = m_at;
            SkipPlainText();
            text.append(plain, m_at);
        }
        ++m_at;
        m_stack.Add(std::string_view(text));
        return true;
    }
    bool ReadEscape(std::string& text)
    {
        ++m_at;
        switch (*m_at++) {
        case '"': text += '"'; return true;
        case '\\': text += '\\'; return true;
        case '/': text += '/'; return true;
        case 'b': text += '\b'; return true;
        case 'f': text += '\f'; return true;
        case 'n': text += '\n'; return true;
        case 'r': text += '\r'; return true;
        case 't': text += '\t'; return true;
        case 'u': return ReadUnicode(text);
        default: return false;
        }
    }
    bool ReadUnit(uint32_t& unit) // four digits
    {
        unit = 0;
        for (int i = 0; i < 4; ++i) {
            const char c = *m_at++;
            const int digit = IsDigit(c) ? c - '0' : (c | 32) >= 'a' && (c | 32) <= 'f' ? (c | 32) - 'a' + 10 : -1;
            if (digit < 0) return false;
            unit = unit * 16 + uint32_t(digit);
        }
        return true;
    }
    bool ReadUnicode(std::string& text)
    {
        uint32_t code, low;
        if (!ReadUnit(code)) return false;
        if (code >= 0xD800 && code < 0xE000) { // a pair, or half of one: then the mark for a broken character
            const char* after = m_at;
            if (code < 0xDC00 && m_at[0] == '\\' && m_at[1] == 'u' && (m_at += 2, ReadUnit(low)) && low >= 0xDC00 && low < 0xE000)
                code = 0x10000 + ((code - 0xD800) << 10) + (low - 0xDC00);
            else {
                code = 0xFFFD;
                m_at = after;
            }
        }
        AppendLetter(text, code);
        return true;
    }

    const char* m_at;
    const char* m_end;
    Packed<Value> m_stack;
    std::array<Value, 64> m_keys;
    int m_newKeys = 0; // in a row
};

Value ReadJson(const std::string& text, size_t* stoppedAt)
{
    JsonReader reader(text);
    Value value = reader.Read();
    if (stoppedAt) *stoppedAt = std::min(size_t(reader.At() - text.data()), text.size());
    return value;
}

class JsonWriter {
public:
    JsonWriter() { m_text.reserve(500); }
    void Write(const Value& value, int depth = 0)
    {
        switch (value.Kind()) {
        case eKind::Null:
        case eKind::Reference:
        case eKind::Record: m_text += "null"; break;
        case eKind::Bool: m_text += value.ToBool() ? "true" : "false"; break;
        case eKind::Byte:
        case eKind::Int32:
        case eKind::UInt32:
        case eKind::Int64: WriteInteger(value.AsInt()); break;
        case eKind::Float: AppendJsonNumber(m_text, value.ToFloat()); break;
        case eKind::Double: AppendJsonNumber(m_text, value.AsDouble()); break;
        case eKind::Text: WriteText(value.AsText()); break;
        case eKind::Enum: WriteText(value.ToText()); break;
        case eKind::Vector2: WriteNumbers(value.To<Vector2>()); break;
        case eKind::Vector3: WriteNumbers(value.To<Vector3>()); break;
        case eKind::Vector4: WriteNumbers(value.To<Vector4>()); break;
        case eKind::Quaternion: WriteNumbers(value.To<Quaternion>()); break;
        case eKind::Color: WriteNumbers(value.To<Color>()); break;
        case eKind::Rect: WriteNumbers(value.To<Rect>()); break;
        case eKind::List: WriteList(value, depth + 1); break;
        case eKind::Object: WriteObject(value, depth + 1); break;
        }
    }
    std::string m_text;

private:
    static void CheckDepth(int depth)
    {
        if (depth > DEEPEST) throw ValueError("a tree of more than 512 levels has no JSON text");
    }
    void WriteList(const Value& list, int depth)
    {
        CheckDepth(depth);
        char before = '[';
        for (const Value& item : list.Items()) {
            m_text += std::exchange(before, ',');
            Write(item, depth);
        }
        m_text += before == '[' ? "[]" : "]";
    }
    void WriteObject(const Value& object, int depth)
    {
        CheckDepth(depth);
        char before = '{';
        for (const auto& [key, value] : object.Entries()) {
            m_text += std::exchange(before, ',');
            WriteText(key);
            m_text += ':';
            Write(value, depth);
        }
        m_text += before == '{' ? "{}" : "}";
    }
    void WriteNumbers(const auto& vector)
    {
        char before = '[';
        for (float number : std::bit_cast<std::array<float, sizeof vector / sizeof(float)>>(vector)) {
            m_text += std::exchange(before, ',');
            AppendJsonNumber(m_text, number);
        }
        m_text += ']';
    }
    void WriteInteger(int64_t number)
    {
        char digits[24];
        m_text.append(digits, std::to_chars(digits, digits + sizeof digits, number).ptr);
    }
    void WriteText(std::string_view text)
    {
        m_text += '"';
        while (!text.empty()) {
            size_t plain = 0;
            while (plain < text.size() && text[plain] >= 32 && text[plain] < 127 && text[plain] != '"' && text[plain] != '\\') ++plain;
            m_text += text.substr(0, plain);
            text.remove_prefix(plain);
            if (!text.empty()) WriteEscape(NextLetter(text));
        }
        m_text += '"';
    }
    void WriteEscape(uint32_t code)
    {
        static constexpr std::string_view CODES = "\"\\\b\f\n\r\t", LETTERS = "\"\\bfnrt";
        if (const size_t i = code < 128 ? CODES.find(char(code)) : CODES.npos; i != CODES.npos) {
            m_text += '\\';
            m_text += LETTERS[i];
        } else if (code < 0x10000)
            WriteUnit(code);
        else {
            WriteUnit(0xD800 + ((code - 0x10000) >> 10));
            WriteUnit(0xDC00 + ((code - 0x10000) & 0x3FF));
        }
    }
    void WriteUnit(uint32_t unit)
    {
        static constexpr char HEX[] = "0123456789abcdef";
        m_text += {'\\', 'u', HEX[unit >> 12], HEX[unit >> 8 & 15], HEX[unit >> 4 & 15], HEX[unit & 15]};
    }
};

std::string WriteJson(const Value& value)
{
    JsonWriter writer;
    writer.Write(value);
    return std::move(writer.m_text);
}

}
