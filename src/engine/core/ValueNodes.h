#pragma once
// What the values that don't fit into 16 bytes share. Only for Value and the JSON reader.
#include "engine/core/Value.h"

namespace engine {

struct Value::TextNode : Shared {
    uint32_t m_length; // the characters follow
    const char* Text() const { return reinterpret_cast<const char*>(this + 1); }
};

struct Value::NumbersNode : Shared, InBlocks {
    FourNumbers m_numbers;
};

// Room for the items that the list begins with lies behind the node, in the same piece of memory.
struct Value::ListNode : Shared {
    static ListNode* New(size_t room);
    void Delete();

    const uint32_t m_room;
    Packed<Value> m_items;

private:
    explicit ListNode(size_t room) : m_room(uint32_t(room)), m_items(reinterpret_cast<Value*>(this + 1), room) {}
};

// Keys keep the order in which they were first set. A large object has an index, which is kept by every write and never made by a read, so
// reading from several threads is safe.
struct Value::ObjectNode : Shared {
    static constexpr size_t INDEXED_FROM = 33;
    static constexpr uint32_t NONE = UINT32_MAX;

    static ObjectNode* New(size_t room); // for that many keys, as with lists
    void Delete();
    uint32_t Size() const { return m_pairs.Size() / 2; }
    uint32_t Position(std::string_view key, size_t guess = SIZE_MAX) const; // NONE when there is no such key
    Value& Set(Value key, Value value);
    void Remove(uint32_t position);
    void Clear();
    void TakeLast(Packed<Value>& pairs, size_t count); // of a new object; for a key that occurs twice the last value counts

    const uint32_t m_room;
    Packed<Value> m_pairs; // key, value, key, value
    bool m_isLocked = false;

private:
    explicit ObjectNode(size_t room) : m_room(uint32_t(room)), m_pairs(reinterpret_cast<Value*>(this + 1), room * 2) {}
    struct Wanted;
    bool Reindex(); // false when a key occurs twice
    bool AddToIndex(uint32_t position);
    size_t FindSlot(const Wanted& wanted, uint64_t hash) const;
    uint32_t Position(const Wanted& wanted) const;
    uint32_t HashBits(uint64_t hash) const { return uint32_t(hash >> 32 << m_indexBits); }
    bool AreKeysUnique() const;
    size_t IndexSize() const { return m_index ? size_t(1) << m_indexBits : 0; }

    uint8_t m_indexBits = 0;
    std::unique_ptr<uint32_t[]> m_index; // open addressing: a key's position + 1, and above it bits of its hash
};

}
