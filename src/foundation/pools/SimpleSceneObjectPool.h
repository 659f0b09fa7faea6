#pragma once
// Copies of one template that are switched on and off instead of being made and destroyed. A copy is free while it is inactive itself:
//
//     engine::SceneObject& spark = *m_sparks.GetFreeGO();   // place it, then SetActive(true); SetActive(false) frees it
//
// As a field of a component it is an element in content: <sparks template="templates/Effects/Spark"/>
#include "engine/core/SceneObject.h"
#include <vector>

namespace ZT {

class SimpleSceneObjectPool {
public:
    using SceneObject = engine::SceneObject;

    SimpleSceneObjectPool() = default;
    explicit SimpleSceneObjectPool(SceneObject* original) : m_template(original) {}

    // Makes the copies, below the parent, and deactivates the template. Again: frees them all and fills up to the room that there is by
    // then, whatever the capacity says.
    void Init(SceneObject* parent, int initialCapacity);
    engine::Ref<SceneObject> GetFreeGO(); // inactive; a new one when all are in use, none without a template
    void ReturnAll();                     // and back below the parent
    bool Contains(const SceneObject* item) const;
    const std::vector<engine::Ref<SceneObject>>& Copies() const { return m_pool; }

    engine::Ref<SceneObject> m_template;

private:
    SceneObject& Add(SceneObject& copy);
    engine::Ref<SceneObject> m_parent;
    std::vector<engine::Ref<SceneObject>> m_pool; // in the order in which they were made
    size_t m_capacity = 0;                        // doubles when it is reached, from 4
    bool m_isReady = false;
    static const bool g_described;
};

}
