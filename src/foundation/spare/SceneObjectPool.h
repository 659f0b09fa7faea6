#pragma once
// Copies of one template that are taken and given back. The one that has waited longest is taken first.
#include "engine/core/SceneObject.h"
#include "engine/core/Vectors.h"
#include <deque>
#include <memory>
#include <vector>

namespace ZT {

class SceneObjectPool : public std::enable_shared_from_this<SceneObjectPool> {
public:
    using SceneObject = engine::SceneObject;

    static std::shared_ptr<SceneObjectPool> Create(SceneObject* original, SceneObject* parent, int size, bool dynamicSize);
    void EnsureSize(int size, bool dynamicSize); // never fewer than there are; dynamic: makes another when none is left

    // Active, at that place in the parent (none: the scene), as large as the template; by default where the template stands.
    // None when all are taken.
    engine::Ref<SceneObject> Instantiate(SceneObject* parent, engine::Vector3 position, engine::Quaternion rotation);
    engine::Ref<SceneObject> Instantiate(engine::Vector3 position, engine::Quaternion rotation)
    {
        return Instantiate(nullptr, position, rotation);
    }
    engine::Ref<SceneObject> Instantiate();

    void ReturnToPool(SceneObject& object); // a second time changes nothing
    void ReturnAllToPool();
    void ReturnDisabledToPool();
    void DestroyAll();
    void Validate() const {}

private:
    SceneObjectPool() = default;
    void CreateInstance();
    bool IsAvailable(const SceneObject& object) const;
    void ReturnWhere(bool (*isReturned)(const SceneObject& object));

    engine::Ref<SceneObject> m_template, m_parent; // free copies wait below the parent
    std::deque<engine::Ref<SceneObject>> m_available;
    std::vector<engine::Ref<SceneObject>> m_created;
    bool m_dynamic = false;
};

// Stands on each copy and knows where it belongs.
class PooledSceneObject : public engine::Component {
public:
    void Init(const std::shared_ptr<SceneObjectPool>& pool) { m_pool = pool; }
    bool IsPooled() const { return !m_pool.expired(); }
    void ReturnToPool();

private:
    std::weak_ptr<SceneObjectPool> m_pool;
    static const bool g_described;
};

}
