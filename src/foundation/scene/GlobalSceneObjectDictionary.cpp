/*
 * Keeps one dictionary of keyed scene objects per world. The dictionary puts itself forward in
 * Awake; each GlobalSceneObject waits for that in a task, enters its owner under its id, and takes
 * the key out again when it is destroyed.
 */
#include "foundation/scene/GlobalSceneObjectDictionary.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"

namespace ZT {

static const engine::WorldLocal<engine::Ref<GlobalSceneObjectDictionary>> g_instance;

engine::Ref<GlobalSceneObjectDictionary> GlobalSceneObjectDictionary::Instance() { return *g_instance; }

void GlobalSceneObjectDictionary::Awake()
{
    Assert::Test(!*g_instance, "Two instances of GlobalSceneObjectDictionary");
    *g_instance = this;
}

void GlobalSceneObjectDictionary::Register(const std::string& key, SceneObject& object)
{
    // A duplicate key is an error in the log but not a refusal: the newer object replaces the
    // older.
    if (m_lookup.contains(key)) Debug::LogErrorCat("Duplicate registration for global data dictionary key: ", key);
    m_lookup[key] = &object;
}

engine::Ref<engine::SceneObject> GlobalSceneObjectDictionary::Get(const std::string& key, bool) const
{
    const auto found = m_lookup.find(key);
    return found == m_lookup.end() ? nullptr : found->second;
}

engine::Task GlobalSceneObject::RegisterWhenPossible()
{
    // Objects may start before there is a dictionary, so registration waits instead of failing.
    // Until then, a lookup doesn't find them.
    co_await engine::Until([] { return bool(GlobalSceneObjectDictionary::Instance()); });
    GlobalSceneObjectDictionary::Instance()->Register(m_id, Owner());
}

void GlobalSceneObject::OnDestroy()
{
    // The dictionary may already be gone, or may never have come, when this object is destroyed.
    if (GlobalSceneObjectDictionary::Instance()) GlobalSceneObjectDictionary::Instance()->Unregister(m_id);
}

const bool GlobalSceneObjectDictionary::g_described =
    engine::Describe<GlobalSceneObjectDictionary>("ZT.GlobalSceneObjectDictionary").Order(-900);
const bool GlobalSceneObject::g_described = engine::Describe<GlobalSceneObject>("ZT.GlobalSceneObject").Set<&GlobalSceneObject::m_id>("id");

}
