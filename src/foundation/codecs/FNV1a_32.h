#pragma once
#include <cstdint>
#include <string_view>

namespace ZT {

// The 32-bit FNV-1a hash of a text.
class FNV1a_32 {
public:
    static constexpr uint32_t Offset = 2166136261, Prime = 16777619;
    static constexpr uint32_t GetHash(std::string_view text)
    {
        uint32_t hash = Offset;
        for (char byte : text) hash = (hash ^ uint8_t(byte)) * Prime;
        return hash;
    }
};

}
