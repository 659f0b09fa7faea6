#pragma once
// What a canvas draws, in order, as quads: neighbours with the same state become one call. It is kept on the graphics card until it
// changes, so a canvas at rest costs next to nothing.
#include "engine/picture/Material.h"
#include "engine/picture/UiVertex.h"
#include <span>

namespace engine {

// A masking shape opens a deeper level without being seen; what it masks is drawn inside that level; drawing the shape again closes it.
// Outside leaves out what a deeper level covers.
enum class eUiMask : uint8_t { Inside, Outside, Open, Close };

struct UiState {
    static constexpr Rect EVERYWHERE{-1e9f, -1e9f, 2e9f, 2e9f};
    std::shared_ptr<Texture> m_texture;   // for pictures; boxes and letters need none and join any neighbour
    std::shared_ptr<Material> m_material; // none: usual blending
    Rect m_clip = EVERYWHERE;             // in canvas units
    uint8_t m_maskLevel = 0;              // of the masks around it; a mask that opens or closes gives its own level, from 1
    eUiMask m_mask = eUiMask::Inside;
    bool HasMask() const { return m_maskLevel > 0 || m_mask != eUiMask::Inside; }
    bool MayJoin(const UiState& other) const; // in one call, if the textures allow it
};

class GlCanvases;
class GpuBatch;

class UiBatch {
public:
    struct Command {
        UiState m_state;
        uint32_t m_first, m_count; // quads
    };

    void Clear();
    // Four vertices for each quad, in order around it.
    void Add(std::span<const UiVertex> vertices, const UiState& state);
    bool IsEmpty() const { return m_commands.empty(); }
    bool HasMasks() const;
    size_t QuadCount() const { return m_vertices.size() / 4; }
    const std::vector<Command>& Commands() const { return m_commands; }

private:
    friend class GlCanvases;
    std::vector<UiVertex> m_vertices;
    std::vector<Command> m_commands;
    std::shared_ptr<GpuBatch> m_onCard;
    bool m_isChanged = true;
};

}
