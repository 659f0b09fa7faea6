#pragma once
// A list that is soon over: for one call or frame, or handed from one to the next. Its memory is kept for the next one, so what runs all the
// time allocates nothing. Otherwise it is an ordinary list:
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
        if (Spare().empty()) {
            this->reserve(ROOM);
        } else {
            this->swap(Spare().back());
            Spare().pop_back();
        }
    }
    explicit Scratch(const std::vector<T>& from) : Scratch() { this->assign(from.begin(), from.end()); }
    Scratch(std::vector<T>&& from) : std::vector<T>(std::move(from)) {}
    Scratch(std::initializer_list<T> items) : Scratch() { this->assign(items); }
    Scratch(const Scratch& other) : Scratch(static_cast<const std::vector<T>&>(other)) {}
    Scratch(Scratch&&) noexcept = default;
    Scratch& operator=(Scratch other) noexcept
    {
        this->swap(other);
        return *this;
    }
    ~Scratch()
    {
        this->clear();
        if (this->capacity() > 0 && Spare().size() < MOST_SPARE) Spare().push_back(std::move(*this));
    }

private:
    static constexpr size_t MOST_SPARE = 64;
    static constexpr size_t ROOM = 16;          // of a new one: most never grow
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
