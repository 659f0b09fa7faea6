#pragma once
// A list that lives as long as one call or frame. Its memory is kept for the next one, so what runs in every frame allocates nothing:
//
//     Scratch<Canvas*> canvases;
//     canvases.push_back(canvas);
#include <algorithm>
#include <functional>
#include <vector>

namespace engine {

template <class T> class Scratch : public std::vector<T> {
public:
    Scratch()
    {
        if (Spare().empty()) return;
        this->swap(Spare().back());
        Spare().pop_back();
    }
    explicit Scratch(const std::vector<T>& from) : Scratch() { this->assign(from.begin(), from.end()); }
    Scratch(Scratch&&) noexcept = default;
    Scratch(const Scratch&) = delete;
    Scratch& operator=(const Scratch&) = delete;
    ~Scratch()
    {
        if (this->capacity() == 0) return;
        this->clear();
        Spare().push_back(std::move(*this));
    }

private:
    static std::vector<std::vector<T>>& Spare() // empty lists of this thread
    {
        thread_local std::vector<std::vector<T>> g_spare;
        return g_spare;
    }
};

// A stable sort without memory of its own, for lists that are short or nearly in order.
template <class T, class Projection> void SortInPlace(std::vector<T>& list, Projection projection)
{
    for (auto next = list.begin(); next != list.end(); ++next)
        std::rotate(std::ranges::upper_bound(list.begin(), next, std::invoke(projection, *next), {}, projection), next, next + 1);
}

}
