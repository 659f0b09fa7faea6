#include "app/MemoryManager.h"
#include "engine/core/Describe.h"
#include "foundation/Debug.h"
#include "foundation/text/FormatText.h"
#include <malloc.h>

namespace ZT {

static int64_t Used() { return int64_t(mallinfo2().uordblks); }

void MemoryManager::Awake()
{
    if (m_preWarm) {
        const Blocks held = Allocate(int64_t(m_heapSizeInMB) << 20, false);
        m_ceiling = Used();
    } else {
        m_ceiling = Used();
    }
    m_totalMem = Used();
    m_inited = true;
}

MemoryManager::Blocks MemoryManager::Allocate(int64_t numBytes, bool free) const
{
    Blocks blocks(m_blockSize > 0 ? size_t(numBytes / m_blockSize) : 0);
    for (auto& block : blocks) block = std::make_unique<char[]>(size_t(m_blockSize));
    if (free) blocks.clear();
    return blocks;
}

std::string MemoryManager::AddInfo(const std::string& name, int64_t min, int64_t max)
{
    const engine::Value values[] = {name, BytesToMb(min), BytesToMb(max)};
    return FormatText("{0}{1:#,0.00} / {2:#,0.00}\n", values);
}

std::string MemoryManager::GetMemoryString()
{
    std::string text;
    IF_VERBOSE text += AddInfo("Heap: ", Used(), int64_t(mallinfo2().arena));
    if (!m_preWarm) return text;
    m_totalMem = Used();
    return text + AddInfo("System: ", m_totalMem, m_ceiling);
}

const bool MemoryManager::g_described = engine::Describe<MemoryManager>("ZT.MemoryManager")
                                            .Set<&MemoryManager::m_heapSizeInMB>("megabytes")
                                            .Set<&MemoryManager::m_blockSize>("block")
                                            .Set<&MemoryManager::m_preWarm>("pre_warm")
                                            .On<&MemoryManager::OnLowMemoryWarning>("OnLowMemoryWarning");

}
