#include "engine/core/Blocks.h"
#include <algorithm>
#include <bit>
#include <sanitizer/asan_interface.h>

namespace engine {

// Sizes go up in steps, and from some size on they double. Still larger ones come from the system.
static constexpr size_t STEP = 32, STEPS = 64, DOUBLINGS = 9, SIZES = STEPS + DOUBLINGS;
static constexpr uint32_t MOST = 512, MOST_LARGE = 16; // kept of each size: some threads only give back what others took

static size_t IndexOf(size_t size)
{
    return size <= STEPS * STEP ? (size - 1) / STEP : STEPS - 1 + size_t(std::bit_width((size - 1) / (STEPS * STEP)));
}
static size_t SizeOf(size_t index) { return index < STEPS ? (index + 1) * STEP : STEPS * STEP << (index - STEPS + 1); }

struct FreeBlock {
    FreeBlock* m_next;
};
struct Shelf { // the blocks of one size
    FreeBlock* m_free;
    uint32_t m_count; // of the free ones
    uint32_t m_made;
};
static constinit thread_local Shelf t_shelves[SIZES] = {};
static constinit thread_local bool t_isOver = false; // the thread ends: nobody will take any more

static void* TakeFree(size_t index)
{
    Shelf& shelf = t_shelves[index];
    FreeBlock* block = shelf.m_free;
    ASAN_UNPOISON_MEMORY_REGION(block, SizeOf(index));
    shelf.m_free = block->m_next;
    --shelf.m_count;
    return block;
}

struct ThreadEnd {
    ~ThreadEnd()
    {
        t_isOver = true;
        for (size_t index = 0; index < SIZES; ++index)
            while (t_shelves[index].m_free) ::operator delete(TakeFree(index));
    }
};

static void Keep(void* block, size_t index)
{
    thread_local ThreadEnd g_end;
    Shelf& shelf = t_shelves[index];
    shelf.m_free = new (block) FreeBlock{shelf.m_free};
    ++shelf.m_count;
    ASAN_POISON_MEMORY_REGION(block, SizeOf(index)); // who still uses it is found
}

// When more are needed than ever before, some more will be soon.
static void Stock(size_t index)
{
    const uint32_t count = index < STEPS ? std::clamp(t_shelves[index].m_made / 2, 1u, 32u) : 1;
    for (uint32_t i = 0; i < count; ++i) Keep(::operator new(SizeOf(index)), index);
    t_shelves[index].m_made += count;
}

void* Blocks::Take(size_t size)
{
    const size_t index = IndexOf(size);
    if (index >= SIZES) return ::operator new(size);
    if (t_isOver) return ::operator new(SizeOf(index));
    if (!t_shelves[index].m_free) Stock(index);
    return TakeFree(index);
}

void Blocks::GiveBack(void* block, size_t size) noexcept
{
    const size_t index = IndexOf(size);
    if (index >= SIZES || t_isOver || t_shelves[index].m_count >= (index < STEPS ? MOST : MOST_LARGE)) return ::operator delete(block);
    Keep(block, index);
}

}
