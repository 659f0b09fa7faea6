#pragma once
// A text with a name.
#include <string>

namespace ZT {

struct StringItem {
    std::string ID, m_val;
};

}
