/*
 * Lends out copies of a template and tells free from used by their active flag alone, so there is
 * no list of loans to keep in step. Init fills the pool, GetFreeGO searches it from the front and
 * grows it when nothing is free, and ReturnAll switches everything off again.
 */
#include "foundation/pools/SimpleSceneObjectPool.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"

namespace ZT {

using engine::World;

void SimpleSceneObjectPool::Init(SceneObject* parent, int initialCapacity)
{
    m_parent = parent;
    if (std::exchange(m_isReady, true))
        ReturnAll();
    else
        m_capacity = size_t(std::max(initialCapacity, 0));
    // Copies destroyed elsewhere leave empty references, which would count towards the size and
    // keep the loop below from replacing them.
    std::erase_if(m_pool, [](const auto& copy) { return !copy; });
    if (!m_template) return;
    while (m_pool.size() < m_capacity) Add(World::Current().InstantiateAsleep(*m_template, parent));
    if (!m_template->IsTemplate()) m_template->SetActive(false); // a file's original serves others too
}

engine::SceneObject& SimpleSceneObjectPool::Add(SceneObject& copy)
{
    // The capacity matters to the next Init, which fills up to it. After an Init with 3, a fourth
    // copy raises it to 6, and the next Init makes the pool up to 6.
    if (m_pool.size() == m_capacity) m_capacity = m_capacity ? m_capacity * 2 : 4;
    m_pool.emplace_back(&copy);
    return copy;
}

engine::Ref<engine::SceneObject> SimpleSceneObjectPool::GetFreeGO()
{
    for (const engine::Ref<SceneObject>& copy : m_pool)
        if (copy && !copy->IsActiveSelf()) return copy;
    if (!m_template) return {};
    return &Add(World::Current().InstantiateAsleep(*m_template, m_parent));
}

void SimpleSceneObjectPool::ReturnAll()
{
    // Goes through a copy of the list, because switching an object off can run code that adds to
    // the pool.
    for (const engine::Ref<SceneObject>& copy : std::vector(m_pool)) {
        if (!copy) continue;
        copy->SetActive(false);
        copy->SetParent(m_parent);
    }
}

bool SimpleSceneObjectPool::Contains(const SceneObject* item) const
{
    return item && std::ranges::any_of(m_pool, [&](const auto& copy) { return copy.Get() == item; });
}

const bool SimpleSceneObjectPool::g_described =
    engine::Describe<SimpleSceneObjectPool>("ZT.SimpleSceneObjectPool").Set<&SimpleSceneObjectPool::m_template>("template");

}
