#include "engine/core/Layers.h"
#include "engine/content/TextFile.h"
#include "engine/core/Words.h"
#include "engine/core/World.h"

namespace engine {

namespace {
struct Names : std::array<std::string, 32> {
    Names()
    {
        const auto file = Assets::Load<TextFile>("layers");
        std::string_view text = file ? std::string_view(file->Text()) : "", name;
        for (size_t layer = 0; layer < size() && NextWord(text, name, '\n'); ++layer) at(layer) = name;
    }
};
const WorldLocal<Names> g_names;
}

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
