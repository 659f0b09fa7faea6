#pragma once
// What a mesh is put together from. Equal plans give the same mesh: the cars of a gang are built once, and so are the wheels of a car.
#include "engine/picture/Mesh.h"

namespace engine {

class MeshPlan {
public:
    void Add(const MeshPart& part, const Matrix4& place = {}); // the part has to live until the mesh is built
    std::shared_ptr<const Mesh> Build() const;                 // or the one that was built already

private:
    struct Step {
        const MeshPart* m_part;
        Matrix4 m_place;
    };
    uint64_t Fingerprint() const;
    std::vector<Step> m_steps;
};

}
