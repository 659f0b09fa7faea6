#pragma once
// Counts what the calling thread of a bench allocates: all of its program goes through here, so only its own .cpp file includes this.
#include <cstdlib>
#include <new>

static thread_local size_t g_allocations = 0;

void* operator new(size_t size)
{
    ++g_allocations;
    if (void* memory = std::malloc(size)) return memory;
    throw std::bad_alloc();
}
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, size_t) noexcept { std::free(memory); }
