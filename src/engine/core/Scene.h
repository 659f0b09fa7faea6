#pragma once
// A set of root objects that is loaded and unloaded as one. The world keeps them in the order in which they were loaded.
#include "engine/core/Object.h"
#include <memory>
#include <string>
#include <vector>

namespace engine {

class SceneObject;

class Scene : public Object {
public:
    explicit Scene(std::string name) : m_name(std::move(name)) {}
    const std::string& Name() const { return m_name; }
    const std::vector<std::unique_ptr<SceneObject>>& Roots() const { return m_roots; }

private:
    friend class World;
    friend class SceneObject;
    std::string m_name;
    std::vector<std::unique_ptr<SceneObject>> m_roots;
};

enum class eLoad : uint8_t { Additive, InsteadOfCurrent };

// A load or unload under way. It completes whether anybody waits for it or not: co_await Until([=] { return change->IsDone(); });
class SceneChange {
public:
    bool IsDone() const { return m_isDone; }
    const std::string& SceneName() const { return m_scene; }

private:
    friend class World;
    std::string m_scene;
    eLoad m_load = eLoad::Additive;
    bool m_isUnload = false, m_isDone = false;
};

}
