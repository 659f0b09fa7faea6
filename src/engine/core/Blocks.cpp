#include "engine/core/Blocks.h"
#include <sanitizer/asan_interface.h>

namespace engine {

static constexpr size_t STEP = 32, SIZES = 64; // larger ones come from the system
static constexpr uint32_t MOST = 512;          // kept of each size: some threads only give back what others took

struct FreeBlock {
    FreeBlock* m_next;
};
static constinit thread_local FreeBlock* t_free[SIZES] = {};
static constinit thread_local uint32_t t_counts[SIZES] = {};
static constinit thread_local bool t_isOver = false; // the thread ends: nobody will take any more

struct ThreadEnd {
    ~ThreadEnd()
    {
        t_isOver = true;
        for (FreeBlock*& first : t_free)
            while (first) ::operator delete(Blocks::Take(size_t(&first - t_free + 1) * STEP));
    }
};

void* Blocks::Take(size_t size)
{
    const size_t index = (size - 1) / STEP;
    if (index >= SIZES) return ::operator new(size);
    FreeBlock* block = t_free[index];
    if (!block) return ::operator new((index + 1) * STEP);
    ASAN_UNPOISON_MEMORY_REGION(block, (index + 1) * STEP);
    t_free[index] = block->m_next;
    --t_counts[index];
    return block;
}

void Blocks::GiveBack(void* block, size_t size) noexcept
{
    const size_t index = (size - 1) / STEP;
    if (index >= SIZES || t_isOver || t_counts[index] == MOST) return ::operator delete(block);
    thread_local ThreadEnd g_end;
    t_free[index] = new (block) FreeBlock{t_free[index]};
    ++t_counts[index];
    ASAN_POISON_MEMORY_REGION(block, (index + 1) * STEP); // who still uses it is found
}

}
