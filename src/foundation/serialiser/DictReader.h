#pragma once
// The reading side of the serialiser: fills fields from JSON text or from a tree that is already there.
#include "foundation/serialiser/DictSerialiser.h"

namespace ZT {

class DictReader : public DictSerialiser {
public:
    explicit DictReader(Value root = {}); // an object, or its JSON text; anything else counts as an empty object
    void Reset(Value root);

    bool HasKey(std::string_view id) const { return Current().Contains(id); } // also when it holds null
    void DebugPrint() const {}
    Value GetValue(std::string_view id) const { return Current()[id]; }

    // Calls read(index, reader) for each element of the list, with the element current; where it is null there is no reader.
    template <std::invocable<int, DictReader*> F> void IterateArray(std::string_view id, F&& read);

    // Calls read(key) for each key of an object, with the child under it current. The first form answers whether there was the key.
    template <std::invocable<std::string> F> bool IterateHashtable(std::string_view id, F&& read);
    template <std::invocable<std::string> F> void IterateHashtable(F&& read);

    // Calls read(key, value) for each entry, converted.
    template <class K, class V, std::invocable<K, V> F> bool IterateHashtable(std::string_view id, F&& read);
    template <class K, class V, std::invocable<K, V> F> void IterateHashtable(F&& read);
};

template <std::invocable<int, DictReader*> F> void DictReader::IterateArray(std::string_view id, F&& read)
{
    const Value* found = FindList(id);
    if (!found) return;
    const Value list = *found;
    for (int i = 0; i < int(list.Size()); ++i) {
        Level level(*this, list[size_t(i)]);
        read(i, list[size_t(i)].IsNull() ? nullptr : this);
    }
}

template <std::invocable<std::string> F> void DictReader::IterateHashtable(F&& read)
{
    const Value object = Current();
    for (const auto& [key, value] : object.Entries()) {
        Level level(*this, value);
        read(std::string(key));
    }
}

template <std::invocable<std::string> F> bool DictReader::IterateHashtable(std::string_view id, F&& read)
{
    const bool isThere = HasKey(id);
    Level level(*this, GetValue(id));
    IterateHashtable(read);
    return isThere;
}

template <class K, class V, std::invocable<K, V> F> void DictReader::IterateHashtable(F&& read)
{
    const Value object = Current();
    for (const auto& [key, value] : object.Entries()) read(ConvertType<K>(key), ConvertType<V>(value));
}

template <class K, class V, std::invocable<K, V> F> bool DictReader::IterateHashtable(std::string_view id, F&& read)
{
    const bool isThere = HasKey(id);
    Level level(*this, GetValue(id));
    IterateHashtable<K, V>(read);
    return isThere;
}

}
