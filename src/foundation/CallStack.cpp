#include "foundation/CallStack.h"
#include <cstdlib>
#include <execinfo.h>
#include <memory>

namespace ZT {

std::vector<std::string> CallStack()
{
    void* frames[32];
    const int count = backtrace(frames, int(std::size(frames)));
    const std::unique_ptr<char*, decltype(&std::free)> names(backtrace_symbols(frames, count), std::free);
    if (!names || count < 2) return {};
    return {names.get() + 1, names.get() + count}; // without this function
}

}
