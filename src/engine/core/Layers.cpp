#include "engine/core/Layers.h"
#include "engine/core/World.h"

namespace engine {

static const WorldLocal<std::array<std::string, 32>> g_names;

int Layers::Find(std::string_view name)
{
    for (int layer = 0; layer < 32; ++layer)
        if (Name(layer) == name) return layer;
    return -1;
}

const std::string& Layers::Name(int layer) { return g_names->at(size_t(layer)); }
void Layers::SetName(int layer, std::string name) { g_names->at(size_t(layer)) = std::move(name); }

uint32_t Layers::Mask(std::initializer_list<std::string_view> names)
{
    uint32_t mask = 0;
    for (const std::string_view name : names)
        if (const int layer = Find(name); layer >= 0) mask |= 1u << layer;
    return mask;
}

}
