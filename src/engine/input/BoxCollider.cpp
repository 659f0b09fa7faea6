#include "engine/input/BoxCollider.h"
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
    float nearest = 0, farthest = std::numeric_limits<float>::max();
    for (const auto& [from, way, half] : {std::tuple{origin.x, direction.x, halfSize.x}, std::tuple{origin.y, direction.y, halfSize.y},
                                          std::tuple{origin.z, direction.z, halfSize.z}}) {
        if (way == 0) {
            if (std::abs(from) > half) return -1;
            continue;
        }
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
        const float distance = EnterBox(toLocal.Point(ray.m_origin) - collider->m_centre, toLocal.Direction(ray.m_direction), half);
        if (distance >= 0 && distance <= longest) hits.push_back({collider, distance, ray.Point(distance)});
    }
    std::ranges::stable_sort(hits, {}, &Hit::m_distance);
    return hits;
}

const bool BoxCollider::g_described = Describe<BoxCollider>("BoxCollider")
                                          .Property<&BoxCollider::Centre, &BoxCollider::SetCentre>("centre")
                                          .Property<&BoxCollider::Size, &BoxCollider::SetSize>("size");

}
