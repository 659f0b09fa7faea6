/*
 * Keeps a list of the enabled colliders and tests rays and boxes against it. A ray is moved into
 * the space of each box and cut there by its faces; two boxes are compared in the world by looking
 * for a gap between them. Boxes are worked out anew for each question, so changed places and sizes
 * count at once.
 */
#include "engine/physics/BoxCollider.h"
#include "engine/core/Describe.h"
#include "engine/core/Transform.h"
#include "engine/core/WorldLocal.h"
#include <limits>

namespace engine {

static const WorldLocal<std::vector<BoxCollider*>> g_running;

void BoxCollider::OnEnable() { g_running->push_back(this); }
void BoxCollider::OnDisable() { std::erase(*g_running, this); }

// How far along the ray it enters the box around the origin; negative when it misses.
static float EnterBox(Vector3 origin, Vector3 direction, Vector3 halfSize)
{
    // Starting at 0 gives 0 for an origin inside the box and a miss for a box behind it.
    float nearest = 0, farthest = std::numeric_limits<float>::max();
    for (const auto& [from, way, half] : {std::tuple{origin.x, direction.x, halfSize.x}, std::tuple{origin.y, direction.y, halfSize.y},
                                          std::tuple{origin.z, direction.z, halfSize.z}}) {
        // A ray along the faces never crosses them and would divide by zero; it misses unless it
        // runs between them.
        if (way == 0) {
            if (std::abs(from) > half) return -1;
            continue;
        }
        // From -5 in direction 1 with half 1, a is 4 and b is 6: it enters at 4 and leaves at 6. A
        // negative direction swaps them, hence the min and max.
        const float a = (-half - from) / way, b = (half - from) / way;
        nearest = std::max(nearest, std::min(a, b));
        farthest = std::min(farthest, std::max(a, b));
    }
    return nearest <= farthest ? nearest : -1;
}

std::vector<BoxCollider::Hit> BoxCollider::RaycastAll(const Ray& ray, uint32_t layers, float longest)
{
    std::vector<Hit> hits;
    for (BoxCollider* collider : *g_running) {
        if (!(layers >> collider->Owner().Layer() & 1)) continue;
        const Matrix4 toLocal = collider->GetTransform().ToWorld().Inverse();
        const Vector3 size = collider->m_size, half = Vector3(std::abs(size.x), std::abs(size.y), std::abs(size.z)) / 2;
        // The direction isn't brought back to length 1, so the distance also fits the ray in the
        // world when the object is scaled.
        const float distance = EnterBox(toLocal.Point(ray.m_origin) - collider->m_centre, toLocal.Direction(ray.m_direction), half);
        if (distance >= 0 && distance <= longest) hits.push_back({collider, distance, ray.Point(distance)});
    }
    std::ranges::stable_sort(hits, {}, &Hit::m_distance);
    return hits;
}

namespace {
struct Box {
    Vector3 m_centre;
    std::array<Vector3, 3> m_sides; // from the centre to three of them
};
}

static Box InWorld(const BoxCollider& collider)
{
    const Matrix4& place = collider.GetTransform().ToWorld();
    const Vector3 half = collider.Size() / 2;
    return {place.Point(collider.Centre()), {place.Direction({half.x, 0}), place.Direction({0, half.y}), place.Direction({0, 0, half.z})}};
}

static bool IsGapAlong(Vector3 axis, const Box& a, const Box& b)
{
    float reach = 0;
    for (const Box* box : {&a, &b})
        for (const Vector3 side : box->m_sides) reach += std::abs(Dot(axis, side));
    // Halves of 1 and 2 along an axis of length 1 reach 3: centres 3.5 apart show a gap, 3 apart
    // still touch. The axis may have any length, as both sides grow with it; a zero one, from
    // parallel sides, shows no gap.
    return std::abs(Dot(axis, b.m_centre - a.m_centre)) > reach;
}

// Boxes that are apart show a gap along a side of one of them, or upright on two sides.
bool BoxCollider::Overlaps(const BoxCollider& other) const
{
    const Box a = InWorld(*this), b = InWorld(other);
    for (const Vector3 side : a.m_sides) {
        if (IsGapAlong(side, a, b)) return false;
        for (const Vector3 otherSide : b.m_sides)
            if (IsGapAlong(otherSide, a, b) || IsGapAlong(Cross(side, otherSide), a, b)) return false;
    }
    return true;
}

std::vector<Ref<BoxCollider>> BoxCollider::Touched() const
{
    std::vector<Ref<BoxCollider>> touched;
    for (BoxCollider* other : *g_running)
        if (&other->Owner() != &Owner() && !std::ranges::count(m_ignored, other, &Ref<BoxCollider>::Get) && Overlaps(*other))
            touched.emplace_back(other);
    return touched;
}

void BoxCollider::Ignore(BoxCollider& other)
{
    // Touched looks only into its own list, so each of the two has to know the other.
    m_ignored.emplace_back(&other);
    other.m_ignored.emplace_back(this);
}

const bool BoxCollider::g_described = Describe<BoxCollider>("BoxCollider")
                                          .Property<&BoxCollider::Centre, &BoxCollider::SetCentre>("centre")
                                          .Property<&BoxCollider::Size, &BoxCollider::SetSize>("size");

}
