#pragma once
#include "engine/core/SceneObject.h"
#include <string_view>
#include <vector>

namespace PoolUtils {

// Sleeping copies of a template file. Without a name, a size or such a file there are none, and the log says why.
std::vector<engine::Ref<engine::SceneObject>> CreatePool(std::string_view templateName, int poolSize,
                                                         engine::SceneObject* parent = nullptr);

}
