#include "engine/picture/UiBatch.h"

namespace engine {

bool UiState::MayJoin(const UiState& other) const
{
    return m_material == other.m_material && m_clip == other.m_clip && m_maskLevel == other.m_maskLevel && m_mask == other.m_mask &&
           m_mask == eUiMask::Inside;
}

static bool MayShareTexture(const UiState& a, const UiState& b) { return a.m_texture == b.m_texture || !a.m_texture || !b.m_texture; }

void UiBatch::Clear()
{
    m_vertices.clear();
    m_commands.clear();
    m_isChanged = true;
}

void UiBatch::Add(std::span<const UiVertex> vertices, const UiState& state)
{
    if (vertices.empty()) return;
    const auto first = uint32_t(m_vertices.size() / 4), count = uint32_t(vertices.size() / 4);
    m_vertices.insert(m_vertices.end(), vertices.begin(), vertices.end());
    m_isChanged = true;
    if (!m_commands.empty() && m_commands.back().m_state.MayJoin(state) && MayShareTexture(m_commands.back().m_state, state)) {
        m_commands.back().m_count += count;
        if (state.m_texture) m_commands.back().m_state.m_texture = state.m_texture;
    } else {
        m_commands.push_back({state, first, count});
    }
}

bool UiBatch::HasMasks() const
{
    return std::ranges::any_of(m_commands, [](const Command& one) { return one.m_state.HasMask(); });
}

}
