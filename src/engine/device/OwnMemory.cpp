#include "engine/device/OwnMemory.h"
#include <algorithm>
#include <cstdint>
#include <cstdlib>
#include <fcntl.h>
#include <link.h>
#include <malloc.h>
#include <span>
#include <sys/mman.h>
#include <unistd.h>
#include <vector>

namespace engine {

static constexpr int PAGE = 4096;

static constinit void* g_largeStart = nullptr;
static constinit size_t g_largeSize = 0;

void TakeMemoryInLargePages()
{
    constexpr int ARENAS = 2, MEGABYTE = 1 << 20;
    constexpr size_t FIRST_PART = 64 * MEGABYTE, LARGE_PAGE = 2 * MEGABYTE; // about what the home screen needs
    if (!mallopt(M_ARENA_MAX, ARENAS)) return;                              // another allocator is at work
    mallopt(M_MMAP_THRESHOLD, 2 * FIRST_PART);
    mallopt(M_TRIM_THRESHOLD, 2 * FIRST_PART);
    void* part = std::malloc(FIRST_PART); // the heap grows by it, and keeps it; nothing of it is used yet
    g_largeStart = reinterpret_cast<void*>((reinterpret_cast<uintptr_t>(part) + LARGE_PAGE - 1) / LARGE_PAGE * LARGE_PAGE);
    g_largeSize = FIRST_PART - LARGE_PAGE;
    madvise(g_largeStart, g_largeSize, MADV_HUGEPAGE); // a system without them stays as it is
    std::free(part);
    mallopt(M_MMAP_THRESHOLD, MEGABYTE); // larger pieces come and go by themselves
}

// Some drivers write better code over their own: that must stay.
static bool IsAsInFile(uintptr_t start, std::span<uint64_t> pages)
{
    constexpr uint64_t IS_THERE = 1ull << 63, IS_OF_FILE = 1ull << 61;
    const size_t bytes = pages.size_bytes();
    const int map = open("/proc/self/pagemap", O_RDONLY | O_CLOEXEC);
    const bool isRead = map >= 0 && pread(map, pages.data(), bytes, off_t(start / PAGE * sizeof(uint64_t))) == ssize_t(bytes);
    if (map >= 0) close(map);
    return isRead && std::ranges::none_of(pages, [](uint64_t page) { return (page & (IS_THERE | IS_OF_FILE)) == IS_THERE; });
}

static int GiveBackCode(dl_phdr_info* library, size_t, void*)
{
    constexpr size_t LARGE = 32'000'000; // bytes of code, as a driver's compiler has; what smaller ones give back is soon needed again
    for (const ElfW(Phdr) & part : std::span(library->dlpi_phdr, library->dlpi_phnum)) {
        if (part.p_type != PT_LOAD || (part.p_flags & (PF_X | PF_W)) != PF_X || part.p_filesz < LARGE) continue;
        const uintptr_t place = library->dlpi_addr + part.p_vaddr, start = place / PAGE * PAGE;
        std::vector<uint64_t> pages((place + part.p_filesz - start + PAGE - 1) / PAGE);
        if (IsAsInFile(start, pages)) madvise(reinterpret_cast<void*>(start), pages.size() * PAGE, MADV_DONTNEED);
    }
    return 0;
}

void GiveBackLibraryCode()
{
    if (sysconf(_SC_PAGESIZE) == PAGE) dl_iterate_phdr(GiveBackCode, nullptr);
}

void GiveBackFreeMemory()
{
    if (g_largeStart) madvise(g_largeStart, g_largeSize, MADV_NOHUGEPAGE); // or the system fills up what is given back
    malloc_trim(0);
    TakeMemoryInLargePages(); // for what comes next
}

}
