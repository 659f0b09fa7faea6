#include "engine/device/OwnMemory.h"
#include <cstdint>
#include <cstdlib>
#include <malloc.h>
#include <sys/mman.h>

namespace engine {

void TakeMemoryInLargePages()
{
    constexpr int ARENAS = 2, MEGABYTE = 1 << 20;
    constexpr size_t FIRST_PART = 64 * MEGABYTE, PAGE = 2 * MEGABYTE; // about what the home screen needs
    if (!mallopt(M_ARENA_MAX, ARENAS)) return;                        // another allocator is at work
    mallopt(M_MMAP_THRESHOLD, 2 * FIRST_PART);
    mallopt(M_TRIM_THRESHOLD, 2 * FIRST_PART);
    void* part = std::malloc(FIRST_PART); // the heap grows by it, and keeps it; nothing of it is used yet
    const uintptr_t start = (reinterpret_cast<uintptr_t>(part) + PAGE - 1) / PAGE * PAGE;
    madvise(reinterpret_cast<void*>(start), FIRST_PART - PAGE, MADV_HUGEPAGE); // a system without them stays as it is
    std::free(part);
    mallopt(M_MMAP_THRESHOLD, MEGABYTE); // larger pieces come and go by themselves
}

void GiveBackFreeMemory() { malloc_trim(0); }

}
