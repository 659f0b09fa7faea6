#pragma once
// The 32 layers of objects by name: the lines of content/layers.txt, from layer 0 on. Cameras and rays choose by them what they see.
#include <cstdint>
#include <string>
#include <string_view>

namespace engine::Layers {

int Find(std::string_view name); // -1 when no layer has that name
const std::string& Name(int layer);
void SetName(int layer, std::string name); // in the current world
uint32_t Mask(std::initializer_list<std::string_view> names);

}
