#pragma once
// What the game does with its lists: random elements, shuffling, sorting by a key, the largest, the nearest.
//
//     ZT::ListExtensions::SortDescending(heroes, [](const auto& hero) { return hero->GetPower(); });
//
// Random numbers come from the world unless one is handed in, from 0 to 1 with both ends. An element of an empty list is an error, which
// throws. Equal keys keep their order; a key that is not a number counts as the smallest.
#include "engine/core/World.h"
#include "foundation/text/TextOrder.h"
#include <algorithm>
#include <cmath>
#include <functional>
#include <limits>
#include <numeric>
#include <span>
#include <stdexcept>
#include <vector>

namespace ZT::ListExtensions {

using RandomDelegate = std::function<float()>;

inline float DrawRandom() { return engine::World::Current().GetRandom().Value01(); }

// Which of `count` things a random number from 0 to 1 means.
inline size_t RandomIndex(size_t count, float random)
{
    if (count == 0) throw std::out_of_range("an element of an empty list");
    return std::min(size_t(float(count) * random), count - 1);
}

template <class T, class A> T GetRandomElement(const std::vector<T, A>& list, float random)
{
    return list[RandomIndex(list.size(), random)];
}
template <class T, class A> T GetRandomElement(const std::vector<T, A>& list) { return GetRandomElement(list, DrawRandom()); }

// Each element is as likely as its score is large.
template <class T, class A> T GetRandomElement(const std::vector<T, A>& list, std::span<const int> scores, float random)
{
    const int64_t total = std::accumulate(scores.begin(), scores.end(), int64_t(0));
    if (total > std::numeric_limits<int>::max()) throw std::overflow_error("the scores of a list add up to too much");
    const float target = std::floor(float(total) * random);
    int64_t sum = 0;
    for (size_t i = 0; i < scores.size(); ++i) {
        sum += scores[i];
        if (target < float(sum)) return list.at(i);
    }
    return list.at(scores.size() - 1);
}
template <class T, class A> T GetRandomElement(const std::vector<T, A>& list, std::span<const int> scores)
{
    return GetRandomElement(list, scores, DrawRandom());
}

template <class T, class A> T RemoveAt(std::vector<T, A>& list, size_t index)
{
    T element = std::move(list.at(index));
    list.erase(list.begin() + ptrdiff_t(index));
    return element;
}
template <class T, class A> T PopFront(std::vector<T, A>& list) { return RemoveAt(list, 0); }
template <class T, class A> T Pop(std::vector<T, A>& list) { return RemoveAt(list, list.size() - 1); }
template <class T, class A> T Last(const std::vector<T, A>& list) { return list.at(list.size() - 1); }

// Of an empty list: 0 or nothing.
template <class T, class A> T PopRandomElement(std::vector<T, A>& list, float random)
{
    return list.empty() ? T() : RemoveAt(list, RandomIndex(list.size(), random));
}
template <class T, class A> T PopRandomElement(std::vector<T, A>& list) { return PopRandomElement(list, DrawRandom()); }

template <class T, class A> void Reshuffle(std::vector<T, A>& list, const RandomDelegate& random)
{
    for (size_t i = 0; i < list.size(); ++i) std::swap(list[i], list[i + RandomIndex(list.size() - i, random())]);
}
template <class T, class A> void Reshuffle(std::vector<T, A>& list) { Reshuffle(list, &DrawRandom); }

template <class K> bool IsLess(const K& a, const K& b)
{
    if constexpr (std::floating_point<K>)
        return a < b || (std::isnan(a) && !std::isnan(b));
    else if constexpr (std::convertible_to<K, std::string_view>)
        return CompareText(a, b) < 0;
    else
        return a < b;
}

// Each key is asked for once, and all of them before anything moves: one that can't be had leaves the list as it was.
template <class T, class A, class F> void Sort(std::vector<T, A>& list, F& valueFunc, bool isDescending)
{
    using Key = std::decay_t<std::invoke_result_t<F&, const T&>>;
    std::vector<std::pair<Key, T*>> keyed;
    keyed.reserve(list.size());
    for (T& element : list) keyed.emplace_back(std::invoke(valueFunc, std::as_const(element)), &element);
    std::stable_sort(keyed.begin(), keyed.end(),
                     [&](const auto& a, const auto& b) { return isDescending ? IsLess(b.first, a.first) : IsLess(a.first, b.first); });
    std::vector<T, A> sorted;
    sorted.reserve(list.size());
    for (const auto& [key, element] : keyed) sorted.push_back(std::move(*element));
    list = std::move(sorted);
}
template <class T, class A, class F> void SortAscending(std::vector<T, A>& list, F valueFunc) { Sort(list, valueFunc, false); }
template <class T, class A, class F> void SortDescending(std::vector<T, A>& list, F valueFunc) { Sort(list, valueFunc, true); }

template <class T, class A, class F> T GetExtreme(const std::vector<T, A>& list, F& valueFunc, bool isMax)
{
    const T* best = &list.at(0);
    auto bestKey = std::invoke(valueFunc, *best);
    for (const T& element : list) {
        auto key = std::invoke(valueFunc, element);
        if (isMax ? !IsLess(bestKey, key) : !IsLess(key, bestKey)) continue;
        best = &element;
        bestKey = std::move(key);
    }
    return *best;
}
// The first of equals.
template <class T, class A, class F> T GetMax(const std::vector<T, A>& list, F valueFunc) { return GetExtreme(list, valueFunc, true); }
template <class T, class A, class F> T GetMin(const std::vector<T, A>& list, F valueFunc) { return GetExtreme(list, valueFunc, false); }

// Of components, by the place of their objects in the world: nothing when there is none, the first of equals.
template <class T, class A, class F> T GetClosest(const std::vector<T, A>& list, engine::Vector3 sourcePos, F filter)
{
    T closest{};
    float best = std::numeric_limits<float>::max();
    for (const T& element : list) {
        if (!filter(element)) continue;
        const engine::Vector3 way = element->GetTransform().Position() - sourcePos;
        if (const float distance = Dot(way, way); distance < best) {
            best = distance;
            closest = element;
        }
    }
    return closest;
}
template <class T, class A> T GetClosest(const std::vector<T, A>& list, engine::Vector3 sourcePos)
{
    return GetClosest(list, sourcePos, [](const T&) { return true; });
}
template <class T, class A> T GetFarthest(const std::vector<T, A>& list, engine::Vector3 sourcePos)
{
    T farthest{};
    float best = std::numeric_limits<float>::lowest();
    for (const T& element : list) {
        const engine::Vector3 way = element->GetTransform().Position() - sourcePos;
        if (const float distance = Dot(way, way); distance > best) {
            best = distance;
            farthest = element;
        }
    }
    return farthest;
}

template <class T, class A, class F> auto ConvertList(const std::vector<T, A>& list, F convertFunc)
{
    std::vector<std::decay_t<std::invoke_result_t<F&, const T&>>> converted;
    converted.reserve(list.size());
    for (const T& element : list) converted.push_back(std::invoke(convertFunc, element));
    return converted;
}

}
