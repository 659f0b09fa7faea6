#pragma once
// What the values that don't fit into 16 bytes share. Only for Value and the JSON reader.
#include "engine/core/Value.h"

namespace engine {

struct Value::TextNode : Shared {
    uint32_t m_length; // the characters follow
    const char* Text() const { return reinterpret_cast<const char*>(this + 1); }
};

struct Value::NumbersNode : Shared {
    FourNumbers m_numbers;
};

struct Value::ListNode : Shared {
    Packed<Value> m_items;
};

// Keys keep the order in which they were first set. A large object has an index, which is kept by every write and never made by a read, so
// reading from several threads is safe.
struct Value::ObjectNode : Shared {
    static constexpr size_t INDEXED_FROM = 17;
    static constexpr uint32_t NONE = UINT32_MAX;

    uint32_t Size() const { return m_pairs.Size() / 2; }
    uint32_t Position(const Value& key) const; // NONE when there is no such key
    Value& Set(Value key, Value value);
    void Remove(uint32_t position);
    void Clear();
    void TakeLast(Packed<Value>& pairs, size_t count); // of a new object; for a key that occurs twice the last value counts

    bool m_locked = false;
    Packed<Value> m_pairs; // key, value, key, value

private:
    void Reindex();
    void AddToIndex(uint32_t position);
    std::vector<uint32_t> m_index; // position + 1, open addressing
};

}
