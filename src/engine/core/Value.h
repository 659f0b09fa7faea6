#pragma once
// One dynamic value: JSON trees, data dictionaries, graph variables, message arguments. It takes 16 bytes. Lists and objects are shared by
// reference: a copy of the value shows the same list. Reading from several threads at once is safe.
#include "engine/core/Blocks.h"
#include "engine/core/Enum.h"
#include "engine/core/Object.h"
#include "engine/core/Packed.h"
#include "engine/core/Vectors.h"
#include <array>
#include <atomic>
#include <bit>
#include <cstring>
#include <initializer_list>
#include <memory>
#include <ranges>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>

namespace engine {

enum class eKind : uint8_t {
    Null,
    Bool,
    Byte,
    Int32,
    UInt32,
    Int64,
    Float,
    Double,
    Enum,
    Text,
    Vector2,
    Vector3,
    Vector4,
    Quaternion,
    Color,
    Rect,
    Reference, // to an object of the engine, which may end meanwhile
    Record,    // a std::shared_ptr to plain data
    List,
    Object
};

// Thrown when a value can't become what was asked of it, or is no list or object and is used as one.
class ValueError : public std::runtime_error {
    using std::runtime_error::runtime_error;
};

class Value {
    using FourNumbers = std::array<float, 4>;

public:
    class EntryRange;

    Value() = default;
    Value(std::nullptr_t) {}
    template <std::same_as<bool> T> Value(T value) { Store(eKind::Bool, value); }
    template <std::integral T>
        requires(!std::same_as<T, bool> && !std::same_as<T, char>)
    Value(T value)
    {
        if constexpr (sizeof(T) == 8)
            std::in_range<int64_t>(value) ? Store(eKind::Int64, int64_t(value)) : Store(eKind::Double, double(value));
        else if constexpr (std::same_as<T, uint8_t>)
            Store(eKind::Byte, value);
        else if constexpr (std::same_as<T, uint32_t>)
            Store(eKind::UInt32, value);
        else
            Store(eKind::Int32, int32_t(value));
    }
    Value(float value) { Store(eKind::Float, value); }
    Value(double value) { Store(eKind::Double, value); }
    template <NamedEnum E> Value(E value) : Value(EnumTable::Of<E>(), int32_t(value)) {}
    Value(const EnumTable& type, int32_t number);
    Value(std::string_view text);
    Value(const char* text) : Value(std::string_view(text)) {}
    Value(const std::string& text) : Value(std::string_view(text)) {}
    Value(Vector2 vector) { Store(eKind::Vector2, vector); }
    Value(Vector3 vector) { Store(eKind::Vector3, vector); }
    Value(Vector4 vector) : Value(eKind::Vector4, std::bit_cast<FourNumbers>(vector)) {}
    Value(Quaternion rotation) : Value(eKind::Quaternion, std::bit_cast<FourNumbers>(rotation)) {}
    Value(Color color) : Value(eKind::Color, std::bit_cast<FourNumbers>(color)) {}
    Value(Rect rect) : Value(eKind::Rect, std::bit_cast<FourNumbers>(rect)) {}
    Value(const engine::Object* target)
    {
        if (target) Store(eKind::Reference, target->Id());
    }
    template <class T> Value(const Ref<T>& target)
    {
        if (target.Get()) Store(eKind::Reference, target.Id());
    }
    template <class T> Value(std::shared_ptr<T> record);

    Value(const Value& other)
    {
        std::memcpy(m_bytes, other.m_bytes, 16);
        if (IsShared()) Count()->fetch_add(1, std::memory_order_relaxed);
    }
    Value(Value&& other) noexcept
    {
        std::memcpy(m_bytes, other.m_bytes, 16);
        other.m_bytes[KIND] = 0;
    }
    Value& operator=(Value other) noexcept
    {
        char held[16];
        std::memcpy(held, m_bytes, 16);
        std::memcpy(m_bytes, other.m_bytes, 16);
        std::memcpy(other.m_bytes, held, 16);
        return *this;
    }
    ~Value()
    {
        if (IsShared()) Release();
    }

    static Value NewList(std::initializer_list<Value> items = {});
    static Value NewListFor(size_t count); // empty, with room for them
    template <std::ranges::sized_range R> static Value NewList(const R& items)
    {
        Value list = NewListFor(std::ranges::size(items));
        for (const auto& item : items) list.Add(item);
        return list;
    }
    static Value NewObject(size_t room = 8); // for that many keys before it grows
    static Value NewObject(std::initializer_list<std::pair<std::string_view, Value>> entries);
    static const Value& EmptyObject(); // one for all; writing to it throws

    eKind Kind() const { return eKind(m_bytes[KIND] & ~SHARED); }
    bool IsNull() const { return Kind() == eKind::Null; }
    bool IsNumber() const { return Kind() >= eKind::Byte && Kind() <= eKind::Double; }
    bool IsText() const { return Kind() == eKind::Text; }
    bool IsList() const { return Kind() == eKind::List; }
    bool IsObject() const { return Kind() == eKind::Object; }

    // What the value holds, and nothing (empty, 0) when it holds something else. These never throw.
    std::string_view AsText() const [[clang::lifetimebound]]; // lives as long as the value
    int64_t AsInt() const;                                    // any number; halves go to the even neighbour
    double AsDouble() const;                                  // any number
    engine::Object* AsReference() const
    {
        return Kind() == eKind::Reference ? static_cast<engine::Object*>(Lives::Find(Load<LifeId>())) : nullptr;
    }
    template <class T> std::shared_ptr<T> AsRecord() const; // also as a base class
    template <class T> T As() const;                        // a vector, colour, rectangle, enumeration or std::shared_ptr

    // The value converted. Null gives 0, false or empty text. Numbers are rounded to integers, halves to the even neighbour. Texts are
    // parsed, with blanks around ignored; "True" and "False" in any letter case are the texts of bool. A float has 7 significant digits
    // as text and a double 15. What can't be converted or is out of range throws ValueError.
    bool ToBool() const;
    int32_t ToInt32() const { return int32_t(ToInteger(INT32_MIN, INT32_MAX)); }
    uint32_t ToUInt32() const { return uint32_t(ToInteger(0, UINT32_MAX)); }
    int64_t ToInt64() const { return ToInteger(INT64_MIN, INT64_MAX); }
    float ToFloat() const;
    double ToDouble() const;
    std::string ToText() const;                  // lists and objects as JSON
    int32_t ToEnum(const EnumTable& type) const; // from a name or a number
    template <class T> T To() const;             // by type: the above, enumerations, vectors (also from lists), references, records

    // Lists. Items may be changed in place; adding and removing may move them in memory.
    size_t Size() const; // also of an object; 0 for everything else
    Value& operator[](size_t index) const [[clang::lifetimebound]];
    std::span<Value> Items() const [[clang::lifetimebound]]; // none when this is no list
    Value& Add(Value item) const;
    Value& Insert(size_t index, Value item) const;
    void RemoveAt(size_t index) const;
    void Clear() const; // also an object

    // Objects. Entries keep the order in which their keys were first set.
    const Value& operator[](std::string_view key) const [[clang::lifetimebound]]; // null when this is no object or has no such key
    Value* Find(std::string_view key) const;                                      // null likewise
    Value* Find(std::string_view key, size_t& guess) const;                       // looks there first; it becomes the place behind the key
    bool Contains(std::string_view key) const { return Find(key); }
    Value& Set(std::string_view key, Value value) const;
    bool Remove(std::string_view key) const;
    EntryRange Entries() const [[clang::lifetimebound]]; // for (auto [key, item] : tree.Entries()); none when this is no object

    bool operator==(const Value& other) const; // deep; numbers of any kind are equal when they are the same number
    Value Copy() const;                        // deep; references and records stay shared

private:
    friend class JsonReader;
    struct Shared { // every shared node begins with its count
        std::atomic<uint32_t> m_count{1};
    };
    struct TextNode;
    struct NumbersNode;
    struct RecordNode;
    struct ListNode;
    struct ObjectNode;

    static constexpr size_t KIND = 15, LENGTH = 14; // short text lies in the value: 14 bytes and its length
    static constexpr char SHARED = char(0x80);
    Value(eKind kind, FourNumbers numbers);
    Value(eKind kind, Shared* node)
    {
        Store(kind, node);
        m_bytes[KIND] |= SHARED;
    }
    bool IsShared() const { return m_bytes[KIND] & SHARED; }
    std::atomic<uint32_t>* Count() const { return &Load<Shared*>()->m_count; }
    void Release();
    int32_t EnumNumber() const; // lies behind the pointer to its table
    int64_t ToInteger(int64_t lowest, int64_t highest) const;
    void ToNumbers(eKind kind, std::span<float> numbers) const;
    static constexpr eKind KindOf(Vector2) { return eKind::Vector2; }
    static constexpr eKind KindOf(Vector3) { return eKind::Vector3; }
    static constexpr eKind KindOf(Vector4) { return eKind::Vector4; }
    static constexpr eKind KindOf(Quaternion) { return eKind::Quaternion; }
    static constexpr eKind KindOf(Color) { return eKind::Color; }
    static constexpr eKind KindOf(Rect) { return eKind::Rect; }
    bool SameText(const Value& other) const;
    uint64_t TextHash() const;
    static uint64_t HashOfLongText(std::string_view text); // more than 8 characters
    void StoreShort(std::string_view text);
    ListNode& GetList() const;
    ObjectNode& GetObject() const; // both throw when it is none
    [[noreturn]] void ThrowNot(std::string_view wanted) const;
    template <class T> T Load() const
    {
        T value;
        std::memcpy(&value, m_bytes, sizeof value);
        return value;
    }
    template <class T> void Store(eKind kind, const T& value)
    {
        static_assert(sizeof value < KIND);
        std::memcpy(m_bytes, &value, sizeof value);
        m_bytes[KIND] = char(kind);
    }
    alignas(8) char m_bytes[16] = {};
};

// The entries of an object, in order. Values may be changed in place.
class Value::EntryRange {
public:
    struct Entry {
        std::string_view m_key;
        Value& m_value;
    };
    class Iterator {
    public:
        explicit Iterator(Value* at) : m_at(at) {}
        Entry operator*() const { return {m_at[0].AsText(), m_at[1]}; }
        Iterator& operator++()
        {
            m_at += 2;
            return *this;
        }
        bool operator==(const Iterator&) const = default;

    private:
        Value* m_at;
    };
    explicit EntryRange(std::span<Value> keysAndValues) : m_all(keysAndValues) {}
    Iterator begin() const { return Iterator(m_all.data()); }
    Iterator end() const { return Iterator(m_all.data() + m_all.size()); }
    size_t size() const { return m_all.size() / 2; }
    Entry operator[](size_t index) const { return *Iterator(&m_all[index * 2]); }

private:
    std::span<Value> m_all;
};

struct Value::RecordNode : Shared, InBlocks {
    std::shared_ptr<const void> m_target;
    void (*m_throw)(const void*);

    // Throws the pointer with its type, so that a handler can ask for a base class.
    template <class T> static void Throw(const void* target) { throw static_cast<T*>(const_cast<void*>(target)); }
};

template <class T> Value::Value(std::shared_ptr<T> record)
{
    if (!record) return;
    auto* node = new RecordNode;
    node->m_target = std::move(record);
    node->m_throw = RecordNode::Throw<T>;
    *this = Value(eKind::Record, node);
}

template <class T> std::shared_ptr<T> Value::AsRecord() const
{
    if (Kind() != eKind::Record) return {};
    const auto* node = Load<const RecordNode*>();
    if (node->m_throw == RecordNode::Throw<T> || node->m_throw == RecordNode::Throw<std::remove_const_t<T>>)
        return {node->m_target, static_cast<T*>(const_cast<void*>(node->m_target.get()))};
    try {
        node->m_throw(node->m_target.get());
    } catch (T* base) {
        return {node->m_target, base};
    } catch (...) {
    }
    return {};
}

template <class T> T Value::As() const
{
    if constexpr (requires { typename T::element_type; })
        return AsRecord<typename T::element_type>();
    else if constexpr (std::is_enum_v<T>)
        return T(AsInt());
    else
        return Kind() == KindOf(T()) ? To<T>() : T();
}

template <class T> T Value::To() const
{
    if constexpr (std::same_as<T, Value>)
        return *this;
    else if constexpr (std::same_as<T, bool>)
        return ToBool();
    else if constexpr (std::same_as<T, std::string>)
        return ToText();
    else if constexpr (NamedEnum<T>)
        return T(ToEnum(EnumTable::Of<T>()));
    else if constexpr (std::integral<T>) {
        static_assert(sizeof(T) < 8 || std::is_signed_v<T>);
        return T(ToInteger(std::numeric_limits<T>::min(), std::numeric_limits<T>::max()));
    } else if constexpr (std::same_as<T, float>)
        return ToFloat();
    else if constexpr (std::same_as<T, double>)
        return ToDouble();
    else if constexpr (std::same_as<T, std::string_view>)
        return AsText();
    else if constexpr (std::is_pointer_v<T>)
        return dynamic_cast<T>(AsReference());
    else if constexpr (requires { typename T::element_type; })
        return AsRecord<typename T::element_type>();
    else if constexpr (requires(T reference) { reference.Get(); })
        return T(dynamic_cast<decltype(T().Get())>(AsReference()));
    else {
        std::array<float, sizeof(T) / sizeof(float)> numbers{};
        if (IsNull()) return T();
        ToNumbers(KindOf(T()), numbers);
        return std::bit_cast<T>(numbers);
    }
}

}
