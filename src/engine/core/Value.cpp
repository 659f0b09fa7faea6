#include "engine/core/Value.h"
#include <cmath>

namespace engine {

struct LongText {
    std::atomic<uint32_t> m_count{1};
    uint32_t m_length = 0;
};

Value::Value(std::string_view text)
{
    if (text.size() <= LENGTH) {
        std::memcpy(m_bytes, text.data(), text.size());
        m_bytes[LENGTH] = char(text.size());
        m_bytes[KIND] = char(eKind::Text);
        return;
    }
    auto* node = new (::operator new(sizeof(LongText) + text.size())) LongText;
    node->m_length = uint32_t(text.size());
    std::memcpy(reinterpret_cast<char*>(node + 1), text.data(), text.size());
    Store(eKind::LongText, node);
}

Value Value::NewList()
{
    Value value;
    value.Store(eKind::List, new List);
    return value;
}
Value Value::NewObject()
{
    Value value;
    value.Store(eKind::Object, new Object);
    return value;
}

void Value::Release()
{
    Count* count = Node();
    if (count->load(std::memory_order_acquire) != 1 && count->fetch_sub(1, std::memory_order_acq_rel) != 1)
        return; // a sole owner needs no locked instruction
    if (Kind() == eKind::List)
        delete Load<List*>();
    else if (Kind() == eKind::Object)
        delete Load<Object*>();
    else
        ::operator delete(Load<void*>());
}

std::string_view Value::AsText() const
{
    if (Kind() == eKind::Text) return {m_bytes, size_t(m_bytes[LENGTH])};
    if (Kind() != eKind::LongText) return {};
    auto* node = Load<const LongText*>();
    return {reinterpret_cast<const char*>(node + 1), node->m_length};
}

double Value::AsDouble() const
{
    switch (Kind()) {
    case eKind::Bool: return Load<bool>();
    case eKind::Int32: return Load<int32_t>();
    case eKind::UInt32: return Load<uint32_t>();
    case eKind::Int64: return double(Load<int64_t>());
    case eKind::Float: return double(Load<float>());
    case eKind::Double: return Load<double>();
    default: return 0;
    }
}

int64_t Value::AsInt() const { return Kind() == eKind::Int64 ? Load<int64_t>() : int64_t(std::nearbyint(AsDouble())); }

bool Value::SameText(const Value& other) const
{
    if (Kind() == eKind::Text) return std::memcmp(m_bytes, other.m_bytes, 16) == 0;
    return other.Kind() == eKind::LongText && AsText() == other.AsText();
}

uint64_t Value::TextHash() const
{
    if (Kind() == eKind::LongText) return std::hash<std::string_view>()(AsText());
    uint64_t words[2];
    std::memcpy(words, m_bytes, 16);
    uint64_t hash = (words[0] ^ (words[1] * 0x9E3779B97F4A7C15u)) * 0xD6E8FEB86659FD93u;
    return hash ^ (hash >> 32);
}

const Value& Value::operator[](std::string_view key) const
{
    static const Value g_null;
    Object* object = AsObject();
    const Value* found = object ? object->Find(Value(key)) : nullptr;
    return found ? *found : g_null;
}

uint32_t Value::Object::Position(const Value& key) const
{
    if (m_index.empty()) {
        for (uint32_t i = 0; i < m_entries.Size(); ++i)
            if (m_entries[i].m_key.SameText(key)) return i;
        return UINT32_MAX;
    }
    const size_t mask = m_index.size() - 1;
    for (size_t slot = key.TextHash() & mask; m_index[slot]; slot = (slot + 1) & mask)
        if (m_entries[m_index[slot] - 1].m_key.SameText(key)) return m_index[slot] - 1;
    return UINT32_MAX;
}

void Value::Object::Reindex()
{
    m_index.clear();
    if (m_entries.Size() < INDEXED_FROM) return;
    size_t size = 64;
    while (size < m_entries.Size() * 2) size *= 2;
    m_index.resize(size * 2);
    for (uint32_t i = 0; i < m_entries.Size(); ++i) {
        size_t slot = m_entries[i].m_key.TextHash() & (m_index.size() - 1);
        while (m_index[slot]) slot = (slot + 1) & (m_index.size() - 1);
        m_index[slot] = i + 1;
    }
}

Value* Value::Object::Find(const Value& key)
{
    uint32_t i = Position(key);
    return i == UINT32_MAX ? nullptr : &m_entries[i].m_value;
}

Value& Value::Object::Set(Value key, Value value)
{
    if (Value* found = Find(key)) return *found = std::move(value);
    Entry& added = m_entries.Add(std::move(key), std::move(value));
    if (m_entries.Size() < INDEXED_FROM) return added.m_value;
    if (m_index.size() < m_entries.Size() * 2)
        Reindex();
    else {
        size_t slot = added.m_key.TextHash() & (m_index.size() - 1);
        while (m_index[slot]) slot = (slot + 1) & (m_index.size() - 1);
        m_index[slot] = uint32_t(m_entries.Size());
    }
    return added.m_value;
}

bool Value::Object::Remove(std::string_view key)
{
    uint32_t i = Position(Value(key));
    if (i == UINT32_MAX) return false;
    m_entries.Erase(i);
    Reindex();
    return true;
}

void Value::Object::Take(Value* pairs, size_t count)
{
    if (count < INDEXED_FROM) {
        uint64_t seen = 0; // one bit for each key's hash: only when two keys share a bit can there be a duplicate
        bool unique = true;
        for (size_t i = 0; i < count; ++i) {
            const uint64_t bit = uint64_t(1) << (pairs[2 * i].TextHash() & 63);
            if (seen & bit)
                for (size_t j = 0; j < i && unique; ++j) unique = !pairs[2 * j].SameText(pairs[2 * i]);
            seen |= bit;
        }
        if (unique) return m_entries.Take(pairs, count);
    }
    m_entries.Reserve(count);
    for (size_t i = 0; i < count; ++i) Set(std::move(pairs[2 * i]), std::move(pairs[2 * i + 1]));
}

}
