#pragma once
// An ordinary list whose memory comes from Blocks: for short ones that are often made anew, copied and handed on. What only lives within a
// call or frame can be a Scratch.
#include "engine/core/Blocks.h"
#include <vector>

namespace engine {
template <class T> using BriefList = std::vector<T, FromBlocks<T>>;
}
