/*
 * Lends out copies of a template and takes them back. CreateInstance enters a copy in m_created,
 * which lists it until DestroyAll, and in m_available, the queue of free ones. Instantiate takes
 * from the front and wakes the copy, and ReturnToPool puts it to sleep and adds it at the back.
 * The component on each copy refers to the pool weakly, so copies don't keep it alive.
 */
#include "foundation/spare/SceneObjectPool.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "foundation/Assert.h"

namespace ZT {

using engine::World;

std::shared_ptr<SceneObjectPool> SceneObjectPool::Create(SceneObject* original, SceneObject* parent, int size, bool dynamicSize)
{
    Assert::Test(original, "Template null");
    std::shared_ptr<SceneObjectPool> pool(new SceneObjectPool);
    pool->m_template = original;
    pool->m_parent = parent;
    // The shared pointer must own the pool before this, because CreateInstance calls
    // shared_from_this, which throws without an owner.
    pool->EnsureSize(size, dynamicSize);
    return pool;
}

// The size counts lent copies as well as free ones: with 3 made and all lent, a size of 5 makes 2
// more.
void SceneObjectPool::EnsureSize(int size, bool dynamicSize)
{
    m_dynamic = dynamicSize;
    while (m_template && int(m_created.size()) < size) CreateInstance();
}

void SceneObjectPool::CreateInstance()
{
    SceneObject& copy = World::Current().InstantiateAsleep(*m_template, m_parent);
    copy.Add<PooledSceneObject>().Init(shared_from_this());
    m_created.emplace_back(&copy);
    m_available.emplace_back(&copy);
}

engine::Ref<engine::SceneObject> SceneObjectPool::Instantiate(SceneObject* parent, engine::Vector3 position, engine::Quaternion rotation)
{
    while (!m_available.empty() && !m_available.front()) m_available.pop_front(); // ended meanwhile
    if (m_available.empty() && m_dynamic && m_template) CreateInstance();
    if (m_available.empty()) return {};
    const engine::Ref<SceneObject> object = m_available.front();
    m_available.pop_front();
    object->SetParent(parent);
    engine::Transform& transform = object->GetTransform();
    transform.SetLocalPosition(position);
    transform.SetLocalRotation(rotation);
    // Set at each taking, since the last user may have changed it.
    if (m_template) transform.SetLocalScale(m_template->GetTransform().LocalScale());
    object->SetActive(true);
    return object;
}

engine::Ref<engine::SceneObject> SceneObjectPool::Instantiate()
{
    if (!m_template) return {};
    const engine::Transform& place = m_template->GetTransform();
    return Instantiate(nullptr, place.Position(), place.Rotation());
}

bool SceneObjectPool::IsAvailable(const SceneObject& object) const
{
    return std::ranges::any_of(m_available, [&](const auto& one) { return one.Get() == &object; });
}

void SceneObjectPool::ReturnToPool(SceneObject& object)
{
    // Otherwise a copy returned twice would stand in the queue twice and be lent to two users at
    // once.
    if (IsAvailable(object)) return;
    object.SetActive(false);
    object.SetParent(m_parent);
    m_available.emplace_back(&object);
}

void SceneObjectPool::ReturnWhere(bool (*isReturned)(const SceneObject&))
{
    for (size_t i = m_created.size(); i-- > 0;)
        if (m_created[i] && isReturned(*m_created[i])) ReturnToPool(*m_created[i]);
}

void SceneObjectPool::ReturnAllToPool()
{
    ReturnWhere([](const SceneObject&) { return true; });
}

void SceneObjectPool::ReturnDisabledToPool()
{
    // Free copies are inactive and match as well, but ReturnToPool leaves them at their place in
    // the queue.
    ReturnWhere([](const SceneObject& object) { return !object.IsActive(); });
}

void SceneObjectPool::DestroyAll()
{
    // Copies that are still lent out end, too.
    for (const engine::Ref<SceneObject>& object : m_created)
        if (object) World::Current().Destroy(*object);
    m_created.clear();
    m_available.clear();
}

void PooledSceneObject::ReturnToPool()
{
    if (const std::shared_ptr<SceneObjectPool> pool = m_pool.lock()) pool->ReturnToPool(Owner());
}

const bool PooledSceneObject::g_described = engine::Describe<PooledSceneObject>("ZT.PooledSceneObject");

}
