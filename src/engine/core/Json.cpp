#include "engine/core/Json.h"
#include "engine/core/TextNumbers.h"
#include "engine/core/ValueNodes.h"
#include <charconv>
#include <cmath>
#include <cstring>

namespace engine {

static constexpr int DEEPEST = 512;

// For the numerals that are no plain integers. Without a decimal point a whole number in range is a 64-bit integer: 1e3 is 1000. The rest
// are doubles, so that 1E-05 and 1E+20, which the writer makes, keep their value. Null when beyond the range of doubles.
static Value ReadNumeral(std::string_view text)
{
    if (const std::optional<int64_t> integer = ParseInteger(text)) return *integer;
    const std::optional<double> number = ParseDouble(text);
    if (!number) return {};
    const bool whole = text.find('.') == text.npos && std::abs(*number) < 0x1p63 && *number == std::nearbyint(*number);
    return whole ? Value(int64_t(*number)) : Value(*number);
}

// Reads JSON text straight into values. The text ends with a zero, which no rule accepts, so the end needs no test of its own.
class JsonReader {
public:
    explicit JsonReader(const char* text, const char* end) : m_at(text), m_end(end) {}
    Value Read() { return ReadValue(0) ? std::move(m_stack[0]) : Value(); }
    const char* At() const { return m_at; }

private:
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
        object.GetObject().TakeLast(m_stack, m_stack.Size() - first);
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
        list.GetList().m_items.TakeLast(m_stack, m_stack.Size() - first);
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
        Value numeral = ReadNumeral({start, at});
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

Value ReadJson(const std::string& text, size_t* stoppedAt)
{
    JsonReader reader(text.data(), text.data() + text.size());
    Value value = reader.Read();
    if (stoppedAt) *stoppedAt = size_t(reader.At() - text.data());
    return value;
}

// Takes the first character of UTF-8 text; what is broken becomes the mark for a broken character.
static uint32_t NextCharacter(std::string_view& text)
{
    const uint8_t lead = uint8_t(text[0]);
    const size_t more = lead < 0x80 ? 0 : lead < 0xC2 ? 4 : lead < 0xE0 ? 1 : lead < 0xF0 ? 2 : lead < 0xF5 ? 3 : 4;
    uint32_t code = more ? lead & (0x3F >> more) : lead;
    bool whole = more < 4 && text.size() > more;
    for (size_t i = 1; whole && i <= more; ++i) {
        whole = (uint8_t(text[i]) & 0xC0) == 0x80;
        code = code << 6 | (uint8_t(text[i]) & 0x3F);
    }
    whole =
        whole && !(more == 2 && (code < 0x800 || (code >= 0xD800 && code < 0xE000))) && !(more == 3 && (code < 0x10000 || code > 0x10FFFF));
    text.remove_prefix(whole ? more + 1 : 1);
    return whole ? code : 0xFFFD;
}

class JsonWriter {
public:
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
            if (!text.empty()) WriteEscape(NextCharacter(text));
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
