#pragma once
// A box around something in the world: what a ray hits, such as the one under a finger, and what others touch.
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

    std::vector<Ref<BoxCollider>> Touched() const; // those of other objects that it overlaps now, apart from what it ignores
    void Ignore(BoxCollider& other);               // and the other way round

    Vector3 Centre() const { return m_centre; } // in its object's space, like the size
    void SetCentre(Vector3 centre) { m_centre = centre; }
    Vector3 Size() const { return m_size; }
    void SetSize(Vector3 size) { m_size = size; }

    virtual bool IsSolid() const { return true; }

    void OnEnable() override;
    void OnDisable() override;

private:
    bool Overlaps(const BoxCollider& other) const;
    Vector3 m_centre, m_size{1, 1, 1};
    std::vector<Ref<BoxCollider>> m_ignored;
    static const bool g_described;
};

}
