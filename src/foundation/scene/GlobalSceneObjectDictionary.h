/*
 * Lets code reach an object without a reference to it, by a key that content gives. Lookups go
 * through Instance, which is empty until a dictionary has awoken in the current world, so callers
 * at startup must check it.
 */
#pragma once
// Scene objects that are found by a key, from anywhere. A GlobalSceneObject beside others registers its own object.
#include "engine/core/SceneObject.h"
#include "foundation/Assert.h"
#include "foundation/Debug.h"
#include <string>
#include <unordered_map>

namespace ZT {

class GlobalSceneObjectDictionary : public engine::Component {
public:
    using SceneObject = engine::SceneObject;

    static engine::Ref<GlobalSceneObjectDictionary> Instance();
    void Register(const std::string& key, SceneObject& object); // in the place of an earlier one
    // A key that isn't there is no error.
    void Unregister(const std::string& key) { m_lookup.erase(key); }
    engine::Ref<SceneObject> Get(const std::string& key, bool errorIfNotFound = true) const; // never logs
    // Either failure gives an empty reference, but they are reported differently: a missing object
    // is logged, a missing component fails an assertion. Callers that expect gaps should use Get,
    // which stays quiet.
    template <class T> engine::Ref<T> GetComponent(const std::string& key) const
    {
        const engine::Ref<SceneObject> object = Get(key);
        if (!object) {
            Debug::LogErrorCat("Failed to find global sceneobject ", key);
            return {};
        }
        const engine::Ref<T> component = object->template Get<T>();
        if (!component) Assert::TestFormat(false, "Failed to find {0} on global sceneobject {1}", engine::Type::Of<T>().Name(), key);
        return component;
    }

private:
    void Awake() override;
    // References rather than plain pointers, so an entry can be tested before use, as GetComponent
    // does.
    std::unordered_map<std::string, engine::Ref<SceneObject>> m_lookup;
    static const bool g_described;
};

class GlobalSceneObject : public engine::Component {
    std::string m_id; // the key
    // Starts a task because the dictionary may not exist yet; the key becomes usable once that
    // task has run through.
    void Start() override { StartTask(RegisterWhenPossible()); }
    void OnDestroy() override;
    engine::Task RegisterWhenPossible();
    static const bool g_described;
};

}
