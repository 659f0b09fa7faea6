#include "foundation/serialiser/DictSerialiser.h"
#include "engine/core/Json.h"
#include "foundation/Assert.h"
#include "foundation/Debug.h"
#include "foundation/serialiser/DictReader.h"
#include "foundation/serialiser/DictWriter.h"
#include <fmt/format.h>

namespace ZT {

using engine::ValueError;

DictSerialiser::DictSerialiser(bool isWriting, Value root) : m_isWriting(isWriting) { SetRoot(std::move(root)); }

void DictSerialiser::SetRoot(Value root)
{
    constexpr size_t MANY_FIELDS = 32; // a record seldom has more
    if (root.IsText()) root = engine::ReadJson(root.ToText());
    m_stack.clear();
    m_stack.push_back(root.IsObject() ? std::move(root) : Value::NewObject(MANY_FIELDS));
}

const Value& DictSerialiser::Current() const
{
    if (m_stack.empty()) throw std::logic_error("the serialiser has been popped too often");
    return m_stack.back();
}

DictSerialiser::Level::Level(DictSerialiser& serialiser, const Value& object) : m_serialiser(serialiser), m_depth(serialiser.m_stack.size())
{
    serialiser.m_stack.push_back(object.IsObject() ? object : Value::EmptyObject());
}

DictSerialiser::Level::~Level() { m_serialiser.m_stack.resize(m_depth); }

bool DictSerialiser::Push(std::string_view id)
{
    if (m_isWriting) {
        m_stack.push_back(Current().Set(id, Value::NewObject()));
        return true;
    }
    const Value* found = Find(id);
    m_stack.push_back(found && found->IsObject() ? *found : Value::EmptyObject());
    return found;
}

void DictSerialiser::Pop()
{
    Current();
    m_stack.pop_back();
}

Value DictSerialiser::GetHashtable(std::string_view id)
{
    Push(id);
    Value object = Current();
    Pop();
    return object;
}

void DictSerialiser::Fail(std::string_view id, std::string_view what) { throw ValueError(fmt::format("{}: {}", id, what)); }

const Value* DictSerialiser::FindObject(std::string_view id) const
{
    const Value* found = Find(id);
    if (found && !found->IsObject()) Assert::Test(false, fmt::format("{} is not a Dictionary<string, object>", id));
    return found;
}

const Value* DictSerialiser::FindList(std::string_view id) const
{
    const Value* found = Find(id);
    if (found && !found->IsList()) {
        const std::string message = fmt::format("{} is not an array", id);
        Assert::Test(false, message);
        throw ValueError(message);
    }
    return found;
}

template <class T> void DictSerialiser::SerialiseSimple(std::string_view id, T& field)
{
    if (m_isWriting) {
        Current().Set(id, field);
        return;
    }
    const Value* found = Find(id);
    if (!found) return;
    try {
        field = found->To<T>();
    } catch (const ValueError& error) {
        Fail(id, error.what());
    }
}

void DictSerialiser::Serialise(std::string_view id, bool& field) { SerialiseSimple(id, field); }
void DictSerialiser::Serialise(std::string_view id, int32_t& field) { SerialiseSimple(id, field); }
void DictSerialiser::Serialise(std::string_view id, uint32_t& field) { SerialiseSimple(id, field); }
void DictSerialiser::Serialise(std::string_view id, int64_t& field) { SerialiseSimple(id, field); }
void DictSerialiser::Serialise(std::string_view id, float& field) { SerialiseSimple(id, field); }
void DictSerialiser::Serialise(std::string_view id, double& field) { SerialiseSimple(id, field); }

void DictSerialiser::Serialise(std::string_view id, std::string& field)
{
    if (m_isWriting) {
        Current().Set(id, field);
        return;
    }
    const Value* found = Find(id);
    if (!found) return;
    if (!found->IsText() && !found->IsNull()) Assert::Test(false, fmt::format("{} is not a string", id));
    field = found->AsText();
}

// Colours, vectors and rotations travel as lists of floats.
template <class T> void DictSerialiser::SerialiseNumbers(std::string_view id, T& field)
{
    if (m_isWriting) {
        Current().Set(id, Value::NewList(std::bit_cast<std::array<float, sizeof(T) / sizeof(float)>>(field)));
        return;
    }
    const Value* found = Find(id);
    if (!found) return;
    if (found->IsNull()) Fail(id, "a list of numbers was expected, not null");
    SerialiseSimple(id, field);
}

void DictSerialiser::Serialise(std::string_view id, engine::Color& field) { SerialiseNumbers(id, field); }
void DictSerialiser::Serialise(std::string_view id, engine::Vector2& field) { SerialiseNumbers(id, field); }
void DictSerialiser::Serialise(std::string_view id, engine::Vector3& field) { SerialiseNumbers(id, field); }
void DictSerialiser::Serialise(std::string_view id, engine::Quaternion& field) { SerialiseNumbers(id, field); }

void DictSerialiser::Serialise(std::string_view id, BitField& field)
{
    if (m_isWriting)
        Current().Set(id, field.Write());
    else if (const Value* found = FindList(id))
        field.Read(*found);
}

void DictSerialiser::Serialise(std::string_view id, Value& raw)
{
    if (m_isWriting)
        Current().Set(id, raw);
    else if (const Value* found = Find(id))
        raw = *found;
}

// Where in a tree a field lies, for whoever has to mend it: "hero/heroes/wren/element".
static std::string PathTo(const Value& field, std::string_view id, const Value& tree)
{
    if (tree.Find(id) == &field) return std::string(id);
    const auto below = [&](std::string_view step, const Value& value) {
        const std::string path = PathTo(field, id, value);
        return path.empty() ? path : fmt::format("{}/{}", step, path);
    };
    std::string path;
    for (const auto [key, value] : tree.Entries())
        if (!(path = below(key, value)).empty()) return path;
    for (size_t i = 0; i < tree.Size() && tree.IsList(); ++i) {
        const std::string_view name = tree[i]["id"].AsText();
        if (!(path = below(name.empty() ? std::to_string(i) : name, tree[i])).empty()) return path;
    }
    return path;
}

static std::string NotOneOf(const engine::EnumTable& type, std::string_view text)
{
    return fmt::format("{} is no {}, which is one of {}", text, type.Type(), type.AllNames());
}

int32_t DictSerialiser::SerialiseEnum(std::string_view id, const engine::EnumTable& type, int32_t number, bool throwParsingErrors)
{
    if (m_isWriting) {
        Current().Set(id, type.Text(number));
        return number;
    }
    const Value* found = Find(id);
    if (!found) return number;
    if (found->IsText())
        if (const std::optional<int32_t> parsed = type.Parse(found->AsText())) return *parsed;
    if (throwParsingErrors)
        Debug::LogError(fmt::format("{}: {}", PathTo(*found, id, m_stack.front()), NotOneOf(type, engine::WriteJson(*found))));
    return number;
}

int32_t DictSerialiser::ParseName(const engine::EnumTable& type, std::string_view name)
{
    if (const std::optional<int32_t> number = type.Parse(name)) return *number;
    throw ValueError(NotOneOf(type, fmt::format("\"{}\"", name)));
}

DictReader::DictReader(Value root) : DictSerialiser(false, std::move(root)) {}
void DictReader::Reset(Value root) { SetRoot(std::move(root)); }

DictWriter::DictWriter(Value root) : DictSerialiser(true, std::move(root)) {}
std::string DictWriter::ToJSON() const { return engine::WriteJson(Current()); }

}
