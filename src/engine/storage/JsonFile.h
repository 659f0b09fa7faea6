#pragma once
// A JSON file that people write, such as a table.
#include "engine/core/Value.h"

namespace engine {

// Its object. What stands there wrong throws, with file, line and what is missing.
Value ReadJsonFile(const std::string& path);

}
