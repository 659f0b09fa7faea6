#pragma once
// Makes the heap grow once at the start, so that it needn't while somebody plays, and tells how large it is.
#include "engine/core/Component.h"
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace ZT {

class MemoryManager : public engine::Component {
public:
    using Blocks = std::vector<std::unique_ptr<char[]>>;
    Blocks Allocate(int64_t numBytes, bool free) const; // none when they are freed at once
    std::string GetMemoryString();
    static float BytesToMb(int64_t bytes) { return float(bytes) / (1 << 20); }
    static std::string AddInfo(const std::string& name, int64_t min, int64_t max);
    void OnLowMemoryWarning(const std::string&) {}

    void Awake() override;

private:
    int m_heapSizeInMB = 30, m_blockSize = 384; // the latter in bytes
    bool m_preWarm = true, m_inited = false;
    int64_t m_ceiling = 0, m_totalMem = 0; // bytes
    static const bool g_described;
};

}
