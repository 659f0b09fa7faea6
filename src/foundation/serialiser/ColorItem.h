#pragma once
// A colour with a name.
#include "engine/core/Vectors.h"
#include <string>

namespace ZT {

class DictSerialiser;

struct ColorItem {
    std::string ID;
    engine::Color m_color{1, 1, 1, 1};
    void Serialise(DictSerialiser& serialiser);
};

}
