#pragma once
// A short list of keys with their values that can be sorted by value. A key may stand in it more than once.
#include <algorithm>
#include <stdexcept>
#include <utility>
#include <vector>

namespace ZT {

template <class TKey, class TValue> struct SortByValueComparer {
    using Pair = std::pair<TKey, TValue>;
    int Compare(const Pair& x, const Pair& y) const { return x.second < y.second ? -1 : y.second < x.second; }
    bool operator()(const Pair& x, const Pair& y) const { return x.second < y.second; }
};

template <class TKey, class TValue> class ValueSortableList : public std::vector<std::pair<TKey, TValue>> {
public:
    ValueSortableList() = default;
    explicit ValueSortableList(size_t capacity) { this->reserve(capacity); }

    void AddEntry(TKey key, TValue value) { this->emplace_back(std::move(key), std::move(value)); }
    void SortByValue() { std::stable_sort(this->begin(), this->end(), SortByValueComparer<TKey, TValue>()); } // smallest first
    bool ContainsKey(const TKey& key) const { return Find(key) != this->end(); }
    const TValue& Get(const TKey& key) const // the first with that key; a missing one throws
    {
        const auto found = Find(key);
        if (found == this->end()) throw std::out_of_range("a key that is not in the list");
        return found->second;
    }
    void Set(TKey key, TValue value) // in the place of the last with that key, and at the end
    {
        const auto last = std::find_if(this->rbegin(), this->rend(), [&](const auto& entry) { return entry.first == key; });
        if (last != this->rend()) this->erase(std::next(last).base());
        AddEntry(std::move(key), std::move(value));
    }

private:
    auto Find(const TKey& key) const
    {
        return std::find_if(this->begin(), this->end(), [&](const auto& entry) { return entry.first == key; });
    }
};

}
