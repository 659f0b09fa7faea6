#pragma once
// A box around something in the world that a ray can hit: the one under a finger, above all.
#include "engine/core/Component.h"
#include "engine/picture/Ray.h"
#include <vector>

namespace engine {

class BoxCollider : public Component {
public:
    struct Hit {
        Ref<BoxCollider> m_collider;
        float m_distance = 0;
        Vector3 m_point; // in the world
    };
    // Every box that the ray enters, where it stands now, the nearest first; of the layers in the mask.
    static std::vector<Hit> RaycastAll(const Ray& ray, uint32_t layers = 0xFFFFFFFF, float longest = 1e9f);

    Vector3 Centre() const { return m_centre; } // in its object's space, like the size
    void SetCentre(Vector3 centre) { m_centre = centre; }
    Vector3 Size() const { return m_size; }
    void SetSize(Vector3 size) { m_size = size; }

    void OnEnable() override;
    void OnDisable() override;

private:
    Vector3 m_centre, m_size{1, 1, 1};
    static const bool g_described;
};

}
