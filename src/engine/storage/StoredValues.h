#pragma once
// Integers, floats and texts by key, as they lie in a file of their own.
#include "engine/core/Value.h"
#include <map>

namespace engine {

using StoredValues = std::map<std::string, Value, std::less<>>;

std::string PackValues(const StoredValues& values);
// None when there is no such file. One that makes no sense is kept beside, as ".broken", and counts as missing.
StoredValues ReadValues(const std::string& path);

}
