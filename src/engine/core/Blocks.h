#pragma once
// Memory for things that come and go all the time: frames of tasks, functions of callbacks, short lists. What one gives back, the next one of
// about its size takes, so a game that has run for a while asks the system for nothing.
//
//     class ClipState : public InBlocks { ... };
//     auto run = std::allocate_shared<Run>(FromBlocks<Run>(), ...);
#include <cstddef>
#include <new>

namespace engine {

class Blocks {
public:
    static void* Take(size_t size);
    static void GiveBack(void* block, size_t size) noexcept; // on any thread: it is kept for that one
};

struct InBlocks { // its heirs lie in blocks when they are made with new
    static void* operator new(size_t size) { return Blocks::Take(size); }
    static void operator delete(void* block, size_t size) { Blocks::GiveBack(block, size); }
};

template <class T> struct FromBlocks { // an allocator as the standard library wants it
    using value_type = T;
    FromBlocks() = default;
    template <class U> FromBlocks(const FromBlocks<U>&) {}
    T* allocate(size_t count)
    {
        static_assert(alignof(T) <= __STDCPP_DEFAULT_NEW_ALIGNMENT__);
        return static_cast<T*>(Blocks::Take(count * sizeof(T)));
    }
    void deallocate(T* block, size_t count) noexcept { Blocks::GiveBack(block, count * sizeof(T)); }
    template <class U> bool operator==(const FromBlocks<U>&) const { return true; }
};

}
