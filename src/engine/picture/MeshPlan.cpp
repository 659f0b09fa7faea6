#include "engine/picture/MeshPlan.h"
#include "engine/core/WorldLocal.h"
#include <algorithm>
#include <unordered_map>

namespace engine {

// By the fingerprint of their plans. They stay while nobody shows them, until there are many: the next car of the gang comes soon.
struct BuiltMeshes {
    static constexpr size_t MANY = 256;
    std::unordered_map<uint64_t, std::shared_ptr<const Mesh>> m_meshes;
    size_t m_many = MANY;
};
static const WorldLocal<BuiltMeshes> g_built;

// Equal for equal values only, as far as 64 bits can tell.
class Mixer {
public:
    template <class T> void Add(const T& value)
    {
        static_assert(std::is_trivially_copyable_v<T>);
        AddBytes(&value, sizeof value);
    }
    void AddBytes(const void* bytes, size_t count)
    {
        for (size_t i = 0; i < count; i += sizeof(uint32_t)) {
            uint32_t word = 0;
            std::memcpy(&word, static_cast<const char*>(bytes) + i, std::min(count - i, sizeof word));
            m_value = (m_value ^ word) * 0x9E3779B97F4A7C15u;
            m_value ^= m_value >> 32;
        }
    }
    uint64_t m_value = 1;
};

void MeshPlan::Add(const MeshPart& part, const Matrix4& place) { m_steps.push_back({&part, place}); }

uint64_t MeshPlan::Fingerprint() const
{
    Mixer mixer;
    for (const Step& step : m_steps) {
        // Every field of a part, whichever are added: the compiler counts them.
        const auto& [shape, size, at, turn, top, lean, sides, outline, bevel, color, hub, topColor, glow, shine, count, rowStep, chance,
                     seed, isPaint, isFogged] = *step.m_part;
        const auto add = [&](const auto&... values) { (mixer.Add(values), ...); };
        add(step.m_place, shape, size, at, turn, top, lean, sides, bevel, color, hub, topColor, glow, shine, count, rowStep, chance, seed,
            isPaint, isFogged, outline.size());
        mixer.AddBytes(outline.data(), outline.size() * sizeof(float));
    }
    return mixer.m_value;
}

std::shared_ptr<const Mesh> MeshPlan::Build() const
{
    static const Matrix4 IN_PLACE;
    auto& [meshes, many] = *g_built;
    std::shared_ptr<const Mesh>& built = meshes[Fingerprint()];
    if (built) return built;
    const auto mesh = std::make_shared<Mesh>();
    for (const Step& step : m_steps) {
        if (!std::memcmp(&step.m_place, &IN_PLACE, sizeof IN_PLACE)) {
            mesh->Add(*step.m_part);
            continue;
        }
        Mesh piece;
        piece.Add(*step.m_part);
        mesh->Add(piece, step.m_place);
    }
    built = mesh;
    if (meshes.size() > many) {
        std::erase_if(meshes, [](const auto& one) { return one.second.use_count() == 1; });
        many = std::max(BuiltMeshes::MANY, 2 * meshes.size());
    }
    return mesh;
}

}
