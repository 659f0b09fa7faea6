#pragma once
// For reports of faults.
#include <string>
#include <vector>

namespace ZT {

std::vector<std::string> CallStack(); // the functions that are running, from the caller's own outwards; as far as their names are known

}
