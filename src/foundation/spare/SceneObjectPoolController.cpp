/*
 * Keeps pools by id and passes requests on to them. Awake makes this controller the current
 * instance and builds the pools that content lists, and EnsurePool adds or enlarges others later.
 * The controller's own object is the parent below which free copies wait. Giving back needs no id,
 * since Destroy finds the pool through the PooledSceneObject on the copy.
 */
#include "foundation/spare/SceneObjectPoolController.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "foundation/Assert.h"
#include "foundation/Debug.h"

namespace ZT {

using engine::World;

static const engine::WorldLocal<engine::Ref<SceneObjectPoolController>> g_instance;

engine::Ref<SceneObjectPoolController> SceneObjectPoolController::Instance() { return *g_instance; }

void SceneObjectPoolController::Awake()
{
    *g_instance = this;
    // Two entries with one id share a pool: it keeps the first template, the larger size and the
    // last dynamic flag.
    for (const CreatePool& pool : m_poolsToCreate) EnsurePool(pool.m_id, pool.m_template, pool.m_size, pool.m_dynamicSize);
}

void SceneObjectPoolController::OnDestroy()
{
    // Callers may hold these shared pointers as well, so clearing the map alone would not be sure
    // to end the copies.
    for (const auto& [id, pool] : m_idToPool) pool->DestroyAll();
    m_idToPool.clear();
}

std::shared_ptr<SceneObjectPool> SceneObjectPoolController::EnsurePool(const std::string& id, SceneObject* original, int size,
                                                                       bool dynamicSize)
{
    Assert::TestFormat(original, "Template null for {}", id);
    // A new id gets an empty pointer here, and the assignment below fills it in the map. For a
    // known id the original is not used.
    std::shared_ptr<SceneObjectPool>& pool = m_idToPool[id];
    if (pool)
        pool->EnsureSize(size, dynamicSize);
    else
        pool = SceneObjectPool::Create(original, &Owner(), size, dynamicSize);
    return pool;
}

std::shared_ptr<SceneObjectPool> SceneObjectPoolController::EnsurePool(const std::string& id, std::string_view templatePath, int size,
                                                                       bool dynamicSize)
{
    SceneObject* original = World::Current().FindTemplate(templatePath);
    Assert::TestFormat(original, "Couldnt find {}", templatePath);
    return EnsurePool(id, original, size, dynamicSize);
}

void SceneObjectPoolController::DestroyPool(const std::string& id)
{
    if (SceneObjectPool* pool = Find(id)) pool->DestroyAll();
    m_idToPool.erase(id);
}

// The pointer is borrowed from the map and must not be kept beyond DestroyPool or OnDestroy.
SceneObjectPool* SceneObjectPoolController::Find(const std::string& id) const
{
    const auto found = m_idToPool.find(id);
    return found == m_idToPool.end() ? nullptr : found->second.get();
}

engine::Ref<engine::SceneObject> SceneObjectPoolController::Instantiate(const std::string& id, engine::Vector3 position,
                                                                        engine::Quaternion rotation) const
{
    // Only an unknown id is logged. A known pool with no copy left returns an empty reference
    // without a message.
    if (SceneObjectPool* pool = Find(id)) return pool->Instantiate(position, rotation);
    Debug::LogErrorCat("COULDNT FIND POOLED SCENEOBJECT : ", id);
    return {};
}

engine::Ref<engine::SceneObject> SceneObjectPoolController::Instantiate(const std::string& id) const
{
    if (SceneObjectPool* pool = Find(id)) return pool->Instantiate();
    Debug::LogErrorCat("COULDNT FIND POOLED SCENEOBJECT : ", id);
    return {};
}

void SceneObjectPoolController::Destroy(SceneObject& object)
{
    const engine::Ref<PooledSceneObject> member = object.Get<PooledSceneObject>();
    // A copy that has outlived its pool is no longer pooled and is destroyed like any other
    // object.
    if (member && member->IsPooled())
        member->ReturnToPool();
    else
        World::Current().Destroy(object);
}

const bool SceneObjectPoolController::CreatePool::g_described = engine::Describe<CreatePool>("ZT.SceneObjectPoolController.CreatePool")
                                                                    .Set<&CreatePool::m_id>("id")
                                                                    .Set<&CreatePool::m_template>("template")
                                                                    .Set<&CreatePool::m_size>("size")
                                                                    .Set<&CreatePool::m_dynamicSize>("dynamic");
const bool SceneObjectPoolController::g_described =
    engine::Describe<SceneObjectPoolController>("ZT.SceneObjectPoolController").Set<&SceneObjectPoolController::m_poolsToCreate>("pool");

}
