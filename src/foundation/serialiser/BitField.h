#pragma once
// A growable list of flags, which JSON holds as a list of bytes: flag 0 is the highest bit of the first byte.
#include "engine/core/Value.h"
#include <vector>

namespace ZT {

class BitField {
public:
    bool Get(int index) const; // false beyond the end
    void Set(int index, bool set);
    engine::Value Write() const;
    void Read(const engine::Value& bytes);

private:
    std::vector<bool> m_bits;
};

}
