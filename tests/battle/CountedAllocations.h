#pragma once
// Counts what the calling thread allocates: all of the program goes through here, so only one of its .cpp files includes this.
#include <cstdlib>
#include <new>

static thread_local size_t g_allocations = 0;

void* operator new(size_t size)
{
    ++g_allocations;
    if (void* memory = std::malloc(size)) return memory;
    throw std::bad_alloc();
}
void* operator new(size_t size, const std::nothrow_t&) noexcept // sorting asks for memory this way
{
    ++g_allocations;
    return std::malloc(size);
}
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, size_t) noexcept { std::free(memory); }
