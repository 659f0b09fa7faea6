#pragma once
// One dynamic value: JSON trees, data dictionaries, graph variables, message arguments. 16 bytes; lists and objects are shared by
// reference.
#include "engine/core/Object.h"
#include <atomic>
#include <cstdlib>
#include <cstring>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

enum class eKind : uint8_t { Null, Bool, Int32, UInt32, Int64, Float, Double, Vector3, Reference, Text, LongText, List, Object };

class Value {
public:
    struct Entry;
    class List;
    class Object;

    Value() = default;
    Value(std::nullptr_t) {}
    Value(bool value) { Store(eKind::Bool, value); }
    template <std::integral T>
        requires(!std::same_as<T, bool> && !(sizeof(T) == 8 && std::is_unsigned_v<T>))
    Value(T value)
    {
        if constexpr (sizeof(T) == 8)
            Store(eKind::Int64, int64_t(value));
        else if constexpr (sizeof(T) == 4 && std::is_unsigned_v<T>)
            Store(eKind::UInt32, uint32_t(value));
        else
            Store(eKind::Int32, int32_t(value));
    }
    Value(float value) { Store(eKind::Float, value); }
    Value(double value) { Store(eKind::Double, value); }
    Value(std::string_view text);
    Value(const char* text) : Value(std::string_view(text)) {}
    Value(const std::string& text) : Value(std::string_view(text)) {}
    Value(const engine::Object* target)
    {
        if (target) Store(eKind::Reference, target->Id());
    }
    Value(const Value& other)
    {
        std::memcpy(m_bytes, other.m_bytes, 16);
        if (IsShared()) Node()->fetch_add(1, std::memory_order_relaxed);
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

    static Value NewList();
    static Value NewObject();

    eKind Kind() const { return eKind(m_bytes[KIND]); }
    bool IsNull() const { return Kind() == eKind::Null; }
    bool IsText() const { return Kind() == eKind::Text || Kind() == eKind::LongText; }
    std::string_view AsText() const; // empty unless it is text; lives as long as the value
    int64_t AsInt() const;           // halves to even
    double AsDouble() const;
    engine::Object* AsReference() const
    {
        return Kind() == eKind::Reference ? static_cast<engine::Object*>(Lives::Find(Load<LifeId>())) : nullptr;
    }
    List* AsList() const { return Kind() == eKind::List ? Load<List*>() : nullptr; }
    Object* AsObject() const { return Kind() == eKind::Object ? Load<Object*>() : nullptr; }
    const Value& operator[](std::string_view key) const; // null when this is no object or has no such key
    bool SameText(const Value& other) const;
    uint64_t TextHash() const;

private:
    static constexpr size_t KIND = 15, LENGTH = 14; // short text lies in the value: 14 bytes and its length
    using Count = std::atomic<uint32_t>;
    bool IsShared() const { return m_bytes[KIND] >= char(eKind::LongText); }
    Count* Node() const { return Load<Count*>(); } // every shared node begins with its count
    void Release();
    template <class T> T Load() const
    {
        T value;
        std::memcpy(&value, m_bytes, sizeof value);
        return value;
    }
    template <class T> void Store(eKind kind, const T& value)
    {
        std::memcpy(m_bytes, &value, sizeof value);
        m_bytes[KIND] = char(kind);
    }
    alignas(8) char m_bytes[16] = {};
};

struct Value::Entry {
    Value m_key, m_value;
};

// An array that moves its elements as bytes, which values allow.
template <class T> class Packed {
public:
    Packed() = default;
    Packed(const Packed&) = delete;
    ~Packed()
    {
        for (T& item : *this) item.~T();
        std::free(m_data);
    }
    T* begin() const { return m_data; }
    T* end() const { return m_data + m_size; }
    T& operator[](size_t i) const { return m_data[i]; }
    uint32_t Size() const { return m_size; }
    void Reserve(size_t capacity)
    {
        m_data = static_cast<T*>(std::realloc(static_cast<void*>(m_data), capacity * sizeof(T)));
        m_capacity = uint32_t(capacity);
    }
    template <class... A> T& Add(A&&... arguments)
    {
        if (m_size == m_capacity) [[unlikely]]
            Reserve(m_capacity ? size_t(m_capacity) * 2 : 8);
        return *new (m_data + m_size++) T{std::forward<A>(arguments)...};
    }
    void Erase(size_t i)
    {
        m_data[i].~T();
        std::memmove(static_cast<void*>(m_data + i), m_data + i + 1, (--m_size - i) * sizeof(T));
    }
    void Take(const void* from, size_t count)
    {
        Reserve(count);
        std::memcpy(static_cast<void*>(m_data), from, count * sizeof(T));
        m_size = uint32_t(count);
    } // the source forgets them
    void Forget(size_t count) { m_size -= uint32_t(count); } // taken by another array
private:
    T* m_data = nullptr;
    uint32_t m_size = 0, m_capacity = 0;
};

class Value::List {
public:
    std::atomic<uint32_t> m_count{1};
    Packed<Value> m_items;
};

// Keys keep the order in which they were first set. Large objects carry a hash index, kept by every write and never made by a read, so
// reading from several threads is safe.
class Value::Object {
public:
    std::atomic<uint32_t> m_count{1};
    Value* Find(const Value& key);
    Value& Set(Value key, Value value);
    bool Remove(std::string_view key);
    const Packed<Entry>& Entries() const { return m_entries; }
    void Take(Value* keysAndValues, size_t count); // the reader's way in; later duplicates overwrite
private:
    static constexpr size_t INDEXED_FROM = 17;
    uint32_t Position(const Value& key) const;
    void Reindex();
    Packed<Entry> m_entries;
    std::vector<uint32_t> m_index; // position + 1, open addressing
};

Value ReadJson(const std::string& text); // null when invalid

}
