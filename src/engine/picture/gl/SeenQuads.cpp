/*
 * Records for each quad a hash of how it looks and the pixels it may touch, and in a second list
 * the large rectangles that are surely opaque. Add appends to both in drawing order, so a higher
 * index lies on top and m_solids stays sorted by quad; the searches and the comparison of two
 * records rest on that. Areas are taken generously and solid ones sparingly: a doubt costs some
 * drawing, not a missing picture. LeaveOutEdges works on the corners alone and turns shapes into
 * plain faces, which FilledBy then accepts whole.
 */
#include "engine/picture/gl/SeenQuads.h"
#include <algorithm>
#include <cmath>
#include <cstring>

namespace engine {

static uint64_t LookOf(std::span<const UiVertex, 4> corners, const UiState& state, uint64_t look)
{
    // The product carries differences only upwards, so the shift brings the high half down again
    // before the next value comes in.
    const auto mix = [](uint64_t sum, uint64_t next) {
        sum = (sum ^ next) * 0x9E3779B97F4A7C15u;
        return sum ^ sum >> 32;
    };
    // The corners are hashed as raw bytes in steps of eight: a remainder would be read past the
    // end, and padding would make equal quads look different.
    static_assert(sizeof(UiVertex) % sizeof(uint64_t) == 0 && std::has_unique_object_representations_v<Color32>);
    std::array<uint64_t, 4> sums{look, 1, 2, 3}; // side by side: that takes a quarter of the time
    for (size_t at = 0; at < sizeof(UiVertex); at += sizeof(uint64_t))
        for (size_t corner = 0; corner < 4; ++corner) {
            uint64_t next;
            std::memcpy(&next, reinterpret_cast<const char*>(&corners[corner]) + at, sizeof next);
            sums[corner] = mix(sums[corner], next);
        }
    std::array<uint64_t, 2> clip;
    std::memcpy(&clip, &state.m_clip, sizeof clip);
    // The sums are folded in one after the other, so the same corners in another order give
    // another look.
    uint64_t sum = uint64_t(state.m_maskLevel) << 8 | uint64_t(state.m_mask);
    for (const uint64_t next : {sums[0], sums[1], sums[2], sums[3], clip[0], clip[1]}) sum = mix(sum, next);
    return sum;
}

// From the middle of one pixel to the middle of another: those lie within.
static PixelRect MiddlesWithin(Vector2 min, Vector2 max)
{
    // With it, min 10.5 gives ceil(9.998) = 10 and max 20.5 gives floor(20.002) + 1 = 21: pixels
    // 10 to 20, the end being exclusive. The clamp keeps huge coordinates within what an int can
    // hold.
    static constexpr float NEAR = 0.002f; // so much of a pixel left open is not seen
    const auto first = [](float at) { return int(std::ceil(std::clamp(at, -1e6f, 1e6f) - 0.5f - NEAR)); };
    const auto last = [](float at) { return int(std::floor(std::clamp(at, -1e6f, 1e6f) - 0.5f + NEAR)) + 1; };
    return {first(min.x), first(min.y), last(max.x), last(max.y)};
}

// How an upright quad shows its shape: where the shape's centre is, and how many pixels a unit has.
struct Upright {
    Vector2 m_centre, m_scale;
};

// Corners must run low, upper left, high, lower right. The comparison is exact, so turned,
// mirrored and empty quads all fail.
static bool IsUpright(std::span<const UiVertex, 4> corners)
{
    const Vector2 from(corners[0].m_position), to(corners[2].m_position);
    return Vector2(corners[1].m_position) == Vector2{from.x, to.y} && Vector2(corners[3].m_position) == Vector2{to.x, from.y} &&
           from.x < to.x && from.y < to.y;
}

// Places count from the shape's centre. A side from pixel 100 to 180 with places -20 to 20 has
// scale 80 / 40 = 2 and its centre at 100 + 20 * 2 = 140. Nothing comes back when the places don't
// grow with the position or the axes are scaled differently.
static std::optional<Upright> ShapeOf(std::span<const UiVertex, 4> corners)
{
    constexpr float EVEN = 1e-3f;
    const UiVertex &low = corners[0], &high = corners[2];
    const Vector2 size = Vector2(high.m_position) - Vector2(low.m_position), places = high.m_place - low.m_place;
    if (places.x <= 0 || places.y <= 0) return {};
    const Vector2 scale = size / places;
    if (std::abs(scale.x - scale.y) > EVEN * scale.x) return {};
    return Upright{Vector2(low.m_position) - low.m_place * scale, scale};
}

// The pixels that a quad fills completely. The edge of a shape is soft for half a pixel to either side.
static PixelRect FilledBy(std::span<const UiVertex, 4> corners)
{
    const UiVertex& low = corners[0];
    const Vector2 from(low.m_position), to(corners[2].m_position);
    if (!IsUpright(corners)) return {};
    if (low.m_halfSize.x <= 0) return MiddlesWithin(from, to);
    const std::optional<Upright> shape = ShapeOf(corners);
    if (!shape) return {};
    const Vector2 centre = shape->m_centre;
    // Taking the radius off both axes leaves a box that no rounded corner reaches into. Half size
    // 50, radius 10 and scale 2 give (50 - 10) * 2 - 0.5 = 79.5 pixels to either side.
    const Vector2 reach = (low.m_halfSize - Vector2{low.m_radius, low.m_radius}) * shape->m_scale - Vector2{0.5f, 0.5f};
    return MiddlesWithin({std::max(from.x, centre.x - reach.x), std::max(from.y, centre.y - reach.y)},
                         {std::min(to.x, centre.x + reach.x), std::min(to.y, centre.y + reach.y)});
}

// Ends the quad where its shape does, if that is sharp there.
static bool EndWithShape(std::span<UiVertex, 4> corners, const PixelRect& screen)
{
    const std::optional<Upright> shape = corners[0].m_radius > 0 ? std::nullopt : ShapeOf(corners);
    if (!shape) return false;
    const Vector2 reach = corners[0].m_halfSize * shape->m_scale, low = shape->m_centre - reach, high = shape->m_centre + reach;
    const auto isSharp = [](float edge, int first, int last) {
        constexpr float NEAR = 0.002f;
        return edge <= float(first) || edge >= float(last) || std::abs(edge - std::round(edge)) < NEAR;
    };
    // All four edges are tested before a corner moves, so a refusal leaves the quad as it was.
    for (const Vector2 edge : {low, high})
        if (!isSharp(edge.x, screen.m_left, screen.m_right) || !isSharp(edge.y, screen.m_bottom, screen.m_top)) return false;
    // Only positions are drawn in, not places; the caller must clear the half size afterwards, as
    // the two no longer agree.
    for (UiVertex& corner : corners) {
        corner.m_position.x = std::clamp(corner.m_position.x, low.x, high.x);
        corner.m_position.y = std::clamp(corner.m_position.y, low.y, high.y);
    }
    return true;
}

void LeaveOutEdges(std::span<UiVertex, 4> corners, const PixelRect& screen)
{
    if (corners[0].m_rim > 0 || !IsUpright(corners)) return;
    const PixelRect seen = MiddlesWithin(Vector2(corners[0].m_position), Vector2(corners[2].m_position)).Common(screen);
    // EndWithShape changes the corners, so it is asked last, and only when the shape doesn't
    // already fill all that is seen.
    if (seen.IsEmpty() || (!FilledBy(corners).Contains(seen) && !EndWithShape(corners, screen))) return;
    for (UiVertex& corner : corners) corner.m_halfSize = {};
}

static bool IsSolid(std::span<const UiVertex, 4> corners, const UiState& state, bool isTextureSolid)
{
    // What a material or a mask lets through can't be told from the corners, so neither counts as
    // solid.
    if (state.m_material || state.HasMask()) return false;
    const eUiShape shape = corners[0].m_shape;
    if (shape != eUiShape::Box && !(shape == eUiShape::Picture && isTextureSolid)) return false;
    return std::ranges::all_of(corners, [](const UiVertex& corner) { return corner.m_color.a == 255 && !corner.m_light; });
}

// Smaller solids aren't kept and smaller areas aren't tested; 100 by 100 pixels just counts.
static constexpr int64_t WORTH_KNOWING = 10000; // pixels

void SeenQuads::Add(std::span<const UiVertex, 4> corners, const UiState& state, uint64_t look, bool isTextureSolid)
{
    Vector2 min(corners[0].m_position), max = min;
    for (const UiVertex& corner : corners) {
        const Vector3& at = corner.m_position;
        min = {std::min(min.x, at.x), std::min(min.y, at.y)};
        max = {std::max(max.x, at.x), std::max(max.y, at.y)};
    }
    const PixelRect clip = PixelRect::Touched(state.m_clip);
    const PixelRect area = PixelRect::Touched({min.x, min.y, max.x - min.x, max.y - min.y}).Common(clip);
    // Even a quad with an empty area is stored, or the indices would no longer match the order of
    // the calls to Add.
    m_quads.push_back({LookOf(corners, state, look), area});
    if (area.Size() < WORTH_KNOWING || !IsSolid(corners, state, isTextureSolid)) return;
    // The clip is rounded inwards here, unlike above: a pixel that it only grazes must not pass
    // for covered.
    const PixelRect filled = FilledBy(corners).Common(MiddlesWithin(state.m_clip.Min(), state.m_clip.Max()));
    if (filled.Size() >= WORTH_KNOWING) m_solids.push_back({uint32_t(m_quads.size() - 1), filled});
}

int64_t SeenQuads::CoverOf(const PixelRect& part) const
{
    // From the end, so the first hit is the topmost. One solid has to hold the whole part by
    // itself; several together count only in IsHidden.
    for (size_t i = m_solids.size(); i-- > 0;)
        if (m_solids[i].m_area.Contains(part)) return m_solids[i].m_quad;
    return -1;
}

bool SeenQuads::IsHidden(uint32_t quad, const PixelRect& part) const
{
    const PixelRect area = m_quads[quad].m_area.Common(part);
    // False means not known to be hidden, which also goes for small or empty areas.
    if (area.Size() < WORTH_KNOWING) return false;
    OpenArea open(area);
    for (const Solid& solid : m_solids)
        if (solid.m_quad > quad) open.Cover(solid.m_area);
    return open.IsEmpty();
}

void SeenQuads::AddTo(ChangedArea& changed) const
{
    for (size_t i = m_first; i < m_quads.size() && !changed.IsWhole(); ++i) changed.Add(m_quads[i].m_area);
}

// How far down the wanted quad is; SIGHT when it isn't near.
static constexpr size_t SIGHT = 64; // more than most widgets have
// Counted from the top, which is the end of the list: 0 is the last quad. An empty list gives
// SIGHT too.
static size_t WayTo(const SeenQuads::Quad& wanted, std::span<const SeenQuads::Quad> quads)
{
    const size_t far = std::min(quads.size(), SIGHT);
    for (size_t way = 0; way < far; ++way)
        if (quads[quads.size() - 1 - way] == wanted) return way;
    return SIGHT;
}

// Both lists are walked down together; what only one of them has counts.
void SeenQuads::AddChangesSince(const SeenQuads& before, ChangedArea& changed) const
{
    std::span<const Quad> old = std::span(before.m_quads).subspan(before.m_first), now = std::span(m_quads).subspan(m_first);
    size_t solids = m_solids.size();
    const auto passOld = [&](size_t count) {
        for (; count > 0; --count, old = old.first(old.size() - 1)) changed.Add(old.back().m_area);
    };
    const auto passNow = [&](size_t count, bool isChanged) {
        for (; count > 0; --count, now = now.first(now.size() - 1)) {
            if (isChanged) changed.Add(now.back().m_area);
            // The quad just passed has index m_first + now.size() - 1: with m_first 3 and 5 left,
            // that is 7. Its own change is added before its solid covers, and unchanged quads pass
            // here too, so the cursor into m_solids misses none.
            if (solids > 0 && m_solids[solids - 1].m_quad + 1 == m_first + now.size()) changed.Cover(m_solids[--solids].m_area);
        }
    };
    while (!old.empty() && !now.empty() && !changed.IsWhole()) {
        if (old.back() == now.back()) {
            old = old.first(old.size() - 1);
            passNow(1, false);
            continue;
        }
        // The backs differ, so neither way is 0 and each round takes at least one quad off. Old A,
        // B and new A, X, B: after B, X isn't found in old, but A lies 1 down in new, so just X
        // counts as changed.
        const size_t gone = WayTo(now.back(), old), come = WayTo(old.back(), now);
        const bool isOther = gone == SIGHT && come == SIGHT; // one has become the other
        if (isOther || gone <= come) passOld(isOther ? 1 : gone);
        if (isOther || come < gone) passNow(isOther ? 1 : come, true);
    }
    // When one list has run out, what is left of the other has no partner and counts in full.
    passOld(old.size());
    passNow(now.size(), true);
}

}
