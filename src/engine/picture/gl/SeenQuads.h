#pragma once
// What a screen shows of a batch, quad by quad. Two of these tell where the screen has changed; each tells what needn't be drawn because
// something solid lies over it.
#include "engine/picture/ChangedArea.h"
#include "engine/picture/UiBatch.h"

namespace engine {

// Makes a plain face of a shape whose edges lie beyond the screen, or straight between two pixels: nobody can tell them apart there.
void LeaveOutEdges(std::span<UiVertex, 4> corners, const PixelRect& screen);

class SeenQuads {
public:
    struct Quad {
        uint64_t m_look = 0; // another one for whatever would be drawn in another way
        PixelRect m_area;
        bool operator==(const Quad&) const = default;
    };
    struct Solid {
        uint32_t m_quad;
        PixelRect m_area;
    };

    void Add(std::span<const UiVertex, 4> corners, const UiState& state, uint64_t look, bool isTextureSolid);
    void AddChangesSince(const SeenQuads& before, ChangedArea& changed) const;
    void AddTo(ChangedArea& changed) const; // all of it, as it was
    // The topmost quad that hides everything below it there; -1: none does.
    int64_t CoverOf(const PixelRect& part) const;
    bool IsHidden(uint32_t quad, const PixelRect& part) const; // by all that is solid above it together; asked of large ones only
    void LeaveOutBelow(const PixelRect& screen) { m_first = uint32_t(std::max<int64_t>(CoverOf(screen), 0)); }
    uint32_t First() const { return m_first; } // what lies below is hidden
    template <class Area> void Cover(Area& area) const
    {
        for (const Solid& solid : m_solids) area.Cover(solid.m_area);
    }
    const std::vector<Quad>& Quads() const { return m_quads; }

private:
    std::vector<Quad> m_quads;
    std::vector<Solid> m_solids;
    uint32_t m_first = 0;
};

}
