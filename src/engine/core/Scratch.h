#pragma once
// A list that is soon over: for one call or frame, or handed from one to the next. It lies in blocks, so what runs all the time allocates
// nothing. Otherwise it is an ordinary list:
//
//     Scratch<Canvas*> canvases;
//     canvases.push_back(canvas);
#include "engine/core/Blocks.h"
#include <algorithm>
#include <functional>
#include <ranges>
#include <vector>

namespace engine {

template <class T> class Scratch : public std::vector<T, FromBlocks<T>> {
public:
    Scratch() { this->reserve(ROOM); }
    Scratch(std::initializer_list<T> items) : Scratch() { this->assign(items); }
    template <std::ranges::sized_range R>
        requires(!std::derived_from<R, Scratch>)
    explicit Scratch(const R& from)
    {
        this->reserve(std::max<size_t>(ROOM, std::ranges::size(from)));
        this->assign(std::ranges::begin(from), std::ranges::end(from));
    }
    operator std::vector<T>() const { return {this->begin(), this->end()}; } // to keep it

private:
    static constexpr size_t ROOM = 16; // most never grow
};
template <std::ranges::sized_range R> Scratch(const R&) -> Scratch<std::ranges::range_value_t<R>>;

// A stable sort without memory of its own, for lists that are short or nearly in order.
template <class List, class Projection> void SortInPlace(List& list, Projection projection)
{
    for (auto next = list.begin(); next != list.end(); ++next)
        std::rotate(std::ranges::upper_bound(list.begin(), next, std::invoke(projection, *next), {}, projection), next, next + 1);
}

}
