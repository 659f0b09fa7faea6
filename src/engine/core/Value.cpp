#include "engine/core/Value.h"
#include "engine/core/Blocks.h"
#include "engine/core/Json.h"
#include "engine/core/TextNumbers.h"
#include "engine/core/Utf8.h"
#include "engine/core/ValueNodes.h"
#include <cmath>
#include <fmt/format.h>

namespace engine {

Value::Value(const EnumTable& type, int32_t number)
{
    Store(eKind::Enum, &type);
    std::memcpy(m_bytes + sizeof(void*), &number, sizeof number);
}

int32_t Value::EnumNumber() const
{
    int32_t number;
    std::memcpy(&number, m_bytes + sizeof(void*), sizeof number);
    return number;
}

// Copies up to 14 characters without a loop: pieces of a fixed size that overlap.
void Value::StoreShort(std::string_view text)
{
    const char* from = text.data();
    const size_t length = text.size();
    const auto piece = [&]<class T>(T) {
        std::memcpy(m_bytes, from, sizeof(T));
        std::memcpy(m_bytes + length - sizeof(T), from + length - sizeof(T), sizeof(T));
    };
    if (length >= 8)
        piece(uint64_t());
    else if (length >= 4)
        piece(uint32_t());
    else if (length >= 2)
        piece(uint16_t());
    else if (length)
        m_bytes[0] = *from;
    m_bytes[LENGTH] = char(length);
    m_bytes[KIND] = char(eKind::Text);
}

Value::Value(std::string_view text)
{
    if (text.size() <= LENGTH) {
        StoreShort(text);
        return;
    }
    if (text.size() > UINT32_MAX) throw ValueError("a text of more than 4 GB");
    auto* node = new (Blocks::Take(sizeof(TextNode) + text.size())) TextNode;
    node->m_length = uint32_t(text.size());
    std::memcpy(node + 1, text.data(), text.size());
    *this = Value(eKind::Text, node);
}

Value::Value(eKind kind, FourNumbers numbers)
{
    auto* node = new NumbersNode;
    node->m_numbers = numbers;
    *this = Value(kind, node);
}

Value Value::NewList(std::initializer_list<Value> items)
{
    Value list = NewListFor(items.size());
    for (const Value& item : items) list.Add(item);
    return list;
}

Value Value::NewListFor(size_t count) { return Value(eKind::List, ListNode::New(count)); }

Value Value::NewObject(size_t room) { return Value(eKind::Object, ObjectNode::New(room)); }

Value Value::NewObject(std::initializer_list<std::pair<std::string_view, Value>> entries)
{
    Value object = NewObject();
    for (const auto& [key, value] : entries) object.Set(key, value);
    return object;
}

const Value& Value::EmptyObject()
{
    static const Value g_empty = [] {
        ObjectNode* node = ObjectNode::New(0);
        node->m_isLocked = true;
        return Value(eKind::Object, node);
    }();
    return g_empty;
}

void Value::Release()
{
    std::atomic<uint32_t>& count = *Count();
    if (count.load(std::memory_order_acquire) != 1 && count.fetch_sub(1, std::memory_order_acq_rel) != 1)
        return; // a sole owner needs no locked instruction
    switch (Kind()) {
    case eKind::Text: Blocks::GiveBack(Load<TextNode*>(), sizeof(TextNode) + AsText().size()); break;
    case eKind::Record: delete Load<RecordNode*>(); break;
    case eKind::List: Load<ListNode*>()->Delete(); break;
    case eKind::Object: Load<ObjectNode*>()->Delete(); break;
    default: delete Load<NumbersNode*>(); break;
    }
}

std::string_view Value::AsText() const
{
    if (Kind() != eKind::Text) return {};
    if (!IsShared()) return {m_bytes, size_t(m_bytes[LENGTH])};
    const auto* node = Load<const TextNode*>();
    return {node->Text(), node->m_length};
}

double Value::AsDouble() const
{
    switch (Kind()) {
    case eKind::Bool: return Load<bool>();
    case eKind::Byte: return Load<uint8_t>();
    case eKind::Int32: return Load<int32_t>();
    case eKind::UInt32: return Load<uint32_t>();
    case eKind::Int64: return double(Load<int64_t>());
    case eKind::Float: return double(Load<float>());
    case eKind::Double: return Load<double>();
    case eKind::Enum: return EnumNumber();
    default: return 0;
    }
}

int64_t Value::AsInt() const
{
    if (Kind() == eKind::Int64) return Load<int64_t>();
    const double number = std::nearbyint(AsDouble());
    return std::abs(number) < 0x1p63 ? int64_t(number) : 0;
}

void Value::ThrowNot(std::string_view wanted) const
{
    static constexpr std::string_view NAMES[] = {
        "null",   "a bool",   "a byte",   "an integer", "an integer", "an integer", "a float",     "a double",    "an enumeration value",
        "a text", "a vector", "a vector", "a vector",   "a rotation", "a colour",   "a rectangle", "a reference", "a record",
        "a list", "an object"};
    const std::string text = IsText() ? fmt::format(" \"{}\"", AsText().substr(0, 40)) : "";
    throw ValueError(fmt::format("{} was expected, not {}{}", wanted, NAMES[size_t(Kind())], text));
}

bool Value::ToBool() const
{
    if (!IsText()) return ToDouble() != 0;
    const std::string_view text = Trimmed(AsText());
    const auto is = [text](std::string_view word) {
        return std::ranges::equal(text, word, [](char a, char b) { return std::tolower(uint8_t(a)) == b; });
    };
    if (is("true")) return true;
    if (is("false")) return false;
    ThrowNot("a bool");
}

int64_t Value::ToInteger(int64_t lowest, int64_t highest) const
{
    int64_t number = 0;
    switch (Kind()) {
    case eKind::Int64: number = Load<int64_t>(); break;
    case eKind::Text:
        if (const auto parsed = ParseInteger(AsText()))
            number = *parsed;
        else
            ThrowNot("an integer");
        break;
    default: {
        const double rounded = std::nearbyint(ToDouble());
        if (!(rounded >= -0x1p63 && rounded < 0x1p63)) ThrowNot("an integer in range");
        number = int64_t(rounded);
    }
    }
    if (number < lowest || number > highest) throw ValueError(fmt::format("{} is out of range", number));
    return number;
}

double Value::ToDouble() const
{
    if (IsText()) {
        if (const auto parsed = ParseDouble(AsText())) return *parsed;
        ThrowNot("a number");
    }
    if (Kind() > eKind::Enum) ThrowNot("a number");
    return AsDouble();
}

float Value::ToFloat() const
{
    if (Kind() == eKind::Int64) return float(Load<int64_t>()); // rounded once
    if (!IsText()) return float(ToDouble());
    if (const auto parsed = ParseFloat(AsText())) return *parsed;
    ThrowNot("a number");
}

std::string Value::ToText() const
{
    switch (Kind()) {
    case eKind::Null:
    case eKind::Reference:
    case eKind::Record: return {};
    case eKind::Bool: return Load<bool>() ? "True" : "False";
    case eKind::Byte:
    case eKind::Int32:
    case eKind::UInt32:
    case eKind::Int64: return std::to_string(AsInt());
    case eKind::Float: return NumberText(Load<float>());
    case eKind::Double: return NumberText(Load<double>());
    case eKind::Enum: return Load<const EnumTable*>()->Text(EnumNumber());
    case eKind::Text: return std::string(AsText());
    default: return WriteJson(*this);
    }
}

int32_t Value::ToEnum(const EnumTable& type) const
{
    if (!IsText()) return ToInt32();
    if (const auto number = type.Parse(AsText())) return *number;
    ThrowNot(type.Type());
}

void Value::ToNumbers(eKind kind, std::span<float> numbers) const
{
    if (Kind() == kind) {
        const void* from = IsShared() ? static_cast<const void*>(Load<const NumbersNode*>()->m_numbers.data()) : m_bytes;
        std::memcpy(numbers.data(), from, numbers.size_bytes());
        return;
    }
    const std::span<Value> items = Items();
    if (items.size() < numbers.size()) ThrowNot(fmt::format("a list of {} numbers", numbers.size()));
    for (size_t i = 0; i < numbers.size(); ++i) numbers[i] = items[i].ToFloat();
}

bool Value::SameText(const Value& other) const
{
    if (!IsShared()) return std::memcmp(m_bytes, other.m_bytes, 16) == 0;
    return other.IsShared() && AsText() == other.AsText();
}

static uint64_t Mixed(uint64_t hash, uint64_t word)
{
    const unsigned __int128 product = static_cast<unsigned __int128>(hash ^ word) * 0x9E3779B97F4A7C15u;
    return uint64_t(product) ^ uint64_t(product >> 64);
}

uint64_t Value::HashOfLongText(std::string_view text)
{
    uint64_t hash = text.size(), word;
    for (size_t at = 0; at + 8 < text.size(); at += 8) {
        std::memcpy(&word, text.data() + at, 8);
        hash = Mixed(hash, word);
    }
    std::memcpy(&word, text.data() + text.size() - 8, 8);
    return Mixed(hash, word);
}

uint64_t Value::TextHash() const
{
    if (IsShared()) return HashOfLongText(AsText());
    const auto [low, high] = std::bit_cast<std::array<uint64_t, 2>>(m_bytes);
    return Mixed(Mixed(0, low), high);
}

bool Value::operator==(const Value& other) const
{
    if (IsNumber() && other.IsNumber()) {
        const bool whole = Kind() <= eKind::Int64 && other.Kind() <= eKind::Int64;
        return whole ? AsInt() == other.AsInt() : AsDouble() == other.AsDouble();
    }
    if (Kind() != other.Kind()) return false;
    switch (Kind()) {
    case eKind::Text: return SameText(other);
    case eKind::Vector2: return Load<Vector2>() == other.Load<Vector2>();
    case eKind::Vector3: return Load<Vector3>() == other.Load<Vector3>();
    case eKind::Vector4:
    case eKind::Quaternion:
    case eKind::Color:
    case eKind::Rect: return Load<NumbersNode*>()->m_numbers == other.Load<NumbersNode*>()->m_numbers;
    case eKind::Record: return Load<RecordNode*>()->m_target == other.Load<RecordNode*>()->m_target;
    case eKind::List: return std::ranges::equal(Items(), other.Items());
    case eKind::Object: {
        if (Size() != other.Size()) return false;
        for (const auto& [key, value] : Entries())
            if (const Value* found = other.Find(key); !found || *found != value) return false;
        return true;
    }
    default: return std::memcmp(m_bytes, other.m_bytes, 12) == 0;
    }
}

Value Value::Copy() const
{
    if (IsList()) {
        Value copy = NewList();
        for (const Value& item : Items()) copy.Add(item.Copy());
        return copy;
    }
    if (IsObject()) {
        Value copy = NewObject();
        for (const auto& [key, value] : Entries()) copy.Set(key, value.Copy());
        return copy;
    }
    return *this;
}

// Lists

Value::ListNode& Value::GetList() const
{
    if (!IsList()) ThrowNot("a list");
    return *Load<ListNode*>();
}

static void CheckIndex(size_t index, size_t size)
{
    if (index >= size) throw ValueError(fmt::format("no item {} in a list of {}", index, size));
}

size_t Value::Size() const { return IsObject() ? Load<ObjectNode*>()->Size() : Items().size(); }

std::span<Value> Value::Items() const
{
    if (!IsList()) return {};
    const Packed<Value>& items = Load<ListNode*>()->m_items;
    return {items.begin(), items.end()};
}

Value& Value::operator[](size_t index) const
{
    const Packed<Value>& items = GetList().m_items;
    CheckIndex(index, items.Size());
    return items[index];
}

Value& Value::Add(Value item) const { return GetList().m_items.Add(std::move(item)); }

Value& Value::Insert(size_t index, Value item) const
{
    Packed<Value>& items = GetList().m_items;
    CheckIndex(index, size_t(items.Size()) + 1);
    return items.Insert(index, std::move(item));
}

void Value::RemoveAt(size_t index) const
{
    Packed<Value>& items = GetList().m_items;
    CheckIndex(index, items.Size());
    items.Remove(index);
}

void Value::Clear() const
{
    if (IsObject())
        GetObject().Clear();
    else
        GetList().m_items.Clear();
}

// Objects

Value::ObjectNode& Value::GetObject() const
{
    if (!IsObject()) ThrowNot("an object");
    auto& node = *Load<ObjectNode*>();
    if (node.m_isLocked) throw ValueError("the shared empty object can't be changed");
    return node;
}

const Value& Value::operator[](std::string_view key) const
{
    static const Value g_null;
    const Value* found = Find(key);
    return found ? *found : g_null;
}

Value* Value::Find(std::string_view key) const
{
    size_t guess = SIZE_MAX;
    return Find(key, guess);
}

Value* Value::Find(std::string_view key, size_t& guess) const
{
    if (!IsObject()) return nullptr;
    const auto* node = Load<const ObjectNode*>();
    const uint32_t position = node->Position(key, guess);
    if (position == ObjectNode::NONE) return nullptr;
    guess = position + 1;
    return &node->m_pairs[position * 2 + 1];
}

Value& Value::Set(std::string_view key, Value value) const
{
    if (key.size() > LENGTH) // a long key needs memory of its own: only once
        if (Value* held = Find(key)) return *held = std::move(value);
    return GetObject().Set(Value(key), std::move(value));
}

bool Value::Remove(std::string_view key) const
{
    ObjectNode& node = GetObject();
    const uint32_t position = node.Position(key);
    if (position == ObjectNode::NONE) return false;
    node.Remove(position);
    return true;
}

Value::EntryRange Value::Entries() const
{
    if (!IsObject()) return EntryRange({});
    const Packed<Value>& pairs = Load<ObjectNode*>()->m_pairs;
    return EntryRange({pairs.begin(), pairs.end()});
}

// Nodes

Value::ListNode* Value::ListNode::New(size_t room) { return new (Blocks::Take(sizeof(ListNode) + room * sizeof(Value))) ListNode(room); }

void Value::ListNode::Delete()
{
    const size_t size = sizeof(ListNode) + m_room * sizeof(Value);
    this->~ListNode();
    Blocks::GiveBack(this, size);
}

Value::ObjectNode* Value::ObjectNode::New(size_t room)
{
    return new (Blocks::Take(sizeof(ObjectNode) + room * 2 * sizeof(Value))) ObjectNode(room);
}

void Value::ObjectNode::Delete()
{
    const size_t size = sizeof(ObjectNode) + m_room * 2 * sizeof(Value);
    this->~ObjectNode();
    Blocks::GiveBack(this, size);
}

// A key that is looked for. A long one needs no memory of its own; a short one lies in two words, as do the keys that it is compared with.
struct Value::ObjectNode::Wanted {
    explicit Wanted(std::string_view text) : m_text(text), m_isShort(text.size() <= LENGTH)
    {
        if (m_isShort) m_short.StoreShort(text);
    }
    explicit Wanted(const Value& key) : m_text(key.AsText()), m_isShort(!key.IsShared()), m_short(m_isShort ? key : Value()) {}
    bool Is(const Value& key) const
    {
        if (m_isShort) return Words(key) == Words(m_short);
        return key.IsShared() && key.AsText() == m_text;
    }
    uint64_t Hash() const { return m_isShort ? m_short.TextHash() : HashOfLongText(m_text); }
    static unsigned __int128 Words(const Value& key) { return std::bit_cast<unsigned __int128>(key.m_bytes); }

    const std::string_view m_text;
    const bool m_isShort;
    Value m_short;
};

uint32_t Value::ObjectNode::Position(std::string_view key, size_t guess) const
{
    const Wanted wanted(key);
    return guess < Size() && wanted.Is(m_pairs[guess * 2]) ? uint32_t(guess) : Position(wanted);
}

uint32_t Value::ObjectNode::Position(const Wanted& wanted) const
{
    if (m_index) {
        const uint32_t slot = m_index[FindSlot(wanted, wanted.Hash())];
        return slot ? slot % IndexSize() - 1 : NONE;
    }
    for (uint32_t i = 0; i < Size(); ++i)
        if (wanted.Is(m_pairs[i * 2])) return i;
    return NONE;
}

// The key's place in the index, or the free one where it belongs.
size_t Value::ObjectNode::FindSlot(const Wanted& wanted, uint64_t hash) const
{
    const size_t mask = IndexSize() - 1;
    size_t i = hash & mask;
    for (; m_index[i]; i = (i + 1) & mask)
        if ((m_index[i] ^ HashBits(hash)) <= mask && wanted.Is(m_pairs[((m_index[i] & mask) - 1) * 2])) break;
    return i;
}

bool Value::ObjectNode::AddToIndex(uint32_t position)
{
    const Wanted key(m_pairs[position * 2]);
    const uint64_t hash = key.Hash();
    uint32_t& slot = m_index[FindSlot(key, hash)];
    if (slot) return false;
    slot = HashBits(hash) | (position + 1);
    return true;
}

bool Value::ObjectNode::Reindex()
{
    m_index.reset();
    if (Size() < INDEXED_FROM) return true;
    m_indexBits = uint8_t(std::bit_width(size_t(Size()) * 2));
    m_index = std::make_unique<uint32_t[]>(size_t(1) << m_indexBits);
    bool isUnique = true;
    for (uint32_t i = 0; i < Size() && isUnique; ++i) isUnique = AddToIndex(i);
    return isUnique;
}

Value& Value::ObjectNode::Set(Value key, Value value)
{
    if (const uint32_t found = Position(Wanted(key)); found != NONE) return m_pairs[found * 2 + 1] = std::move(value);
    m_pairs.Add(std::move(key));
    m_pairs.Add(std::move(value));
    if (IndexSize() * 3 < size_t(Size()) * 4)
        Reindex();
    else
        AddToIndex(Size() - 1);
    return m_pairs.end()[-1];
}

void Value::ObjectNode::Remove(uint32_t position)
{
    m_pairs.Remove(position * 2, 2);
    Reindex();
}

void Value::ObjectNode::Clear()
{
    m_pairs.Clear();
    m_index.reset();
}

// Finds out cheaply for a small object: one bit stands for each key's hash, and only keys that share a bit can be the same.
bool Value::ObjectNode::AreKeysUnique() const
{
    uint64_t seen = 0;
    for (uint32_t i = 0; i < m_pairs.Size(); i += 2) {
        const uint64_t bit = uint64_t(1) << (m_pairs[i].TextHash() & 63);
        if (seen & bit)
            for (uint32_t j = 0; j < i; j += 2)
                if (m_pairs[j].SameText(m_pairs[i])) return false;
        seen |= bit;
    }
    return true;
}

void Value::ObjectNode::TakeLast(Packed<Value>& pairs, size_t count)
{
    m_pairs.TakeLast(pairs, count);
    if (Size() < INDEXED_FROM ? AreKeysUnique() : Reindex()) return;
    Packed<Value> all;
    all.TakeLast(m_pairs, count);
    m_index.reset();
    for (size_t i = 0; i < count; i += 2) Set(std::move(all[i]), std::move(all[i + 1]));
}

}
