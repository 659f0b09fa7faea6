#pragma once
// Objects and the world they live in.
#include "engine/core/Component.h"
#include "engine/core/Type.h"
#include "engine/core/WorldLocal.h"
#include <string>
#include <unordered_map>

namespace engine {

class SceneObject : public Object {
public:
    const std::string& Name() const { return m_name; }
    SceneObject* Parent() const { return m_parent; }
    bool IsActive() const { return m_active; } // in the hierarchy
    void SetActive(bool active);
    std::span<const std::unique_ptr<SceneObject>> Children() const { return m_children; }
    std::span<const std::unique_ptr<Component>> Components() const { return m_components; }
    SceneObject* Find(std::string_view path);
    template <class T> Ref<T> Get() const
    {
        return Get(typeid(T)).template As<T>();
    } // also a base or an interface; using a missing one throws
    template <class T> Ref<T> GetBelow() const { return GetBelow(typeid(T)).template As<T>(); }
    template <class T> T& Add() { return static_cast<T&>(Add(Type::Of<T>())); }
    Component& Add(const Type& type);
    void Send(std::string_view message, const Value& argument = {});      // this object
    void Broadcast(std::string_view message, const Value& argument = {}); // and everything below it
private:
    friend class World;
    friend class Component;
    friend class Loader;
    struct Found {
        void* m_target = nullptr;
        Component* m_owner = nullptr;
        template <class T> Ref<T> As() const { return {static_cast<T*>(m_target), m_owner}; }
    };
    Found Get(const std::type_info& type) const;
    Found GetBelow(const std::type_info& type) const;
    std::string m_name;
    SceneObject* m_parent = nullptr;
    bool m_self = true, m_active = false, m_doomed = false, m_detached = false, m_template = false;
    std::vector<std::unique_ptr<SceneObject>> m_children;
    std::vector<std::unique_ptr<Component>> m_components;
};

template <class T> Ref<T> Component::Get() const { return m_object->Get<T>(); }

class World;
extern constinit thread_local World* t_world; // constinit: read directly, without the call that a variable with a constructor needs

class World {
public:
    explicit World(std::string content = {});
    ~World();
    World(const World&) = delete;
    static World& Current() { return *t_world; }

    void Step(double seconds);
    double Time() const { return m_time; }
    double DeltaTime() const { return m_delta; }
    uint64_t Frame() const { return m_frame; }
    SceneObject& Create(std::string name, SceneObject* parent = nullptr, bool active = true);
    SceneObject& Instantiate(const std::string& path, SceneObject* parent = nullptr);     // a template file
    SceneObject& Instantiate(const SceneObject& original, SceneObject* parent = nullptr); // or any object
    void Destroy(SceneObject& object);                                                    // after the frame
    void DestroyNow(SceneObject& object); // ends now; its memory stays until the frame's end, so a caller on the stack is safe
    void Report(const char* where, std::exception_ptr error);
    int Errors() const { return m_errors; }

    Tasks m_tasks;

private:
    friend class SceneObject;
    friend class Component;
    friend class Lives;
    friend class Loader;
    friend WorldLocals& CurrentLocals();
    struct CallList {
        uint32_t m_call;
        std::vector<Component*> m_items{}, m_joining{};
    }; // in order of place

    template <class F> void Guard(const char* where, F action)
    {
        try {
            action();
        } catch (...) {
            Report(where, std::current_exception());
        }
    }
    template <auto CALL> void Run(CallList& list);
    void RunStarts();
    void Activate(SceneObject& object);
    void Deactivate(SceneObject& object);
    void Wake(Component& component);
    void Halt(Component& component);
    void End(SceneObject& object);
    void Sweep();
    std::unique_ptr<SceneObject> Detach(SceneObject& object);

    World* m_outer = nullptr;
    std::string m_content;
    std::vector<uint32_t> m_freeLives, m_lifeChunks;
    WorldLocals m_locals;
    std::vector<std::unique_ptr<SceneObject>> m_roots, m_ended;
    std::vector<Ref<SceneObject>> m_doomed;
    std::vector<Ref<Component>> m_starts;
    CallList m_fixed{CALL_FIXED}, m_updates{CALL_UPDATE}, m_late{CALL_LATE};
    std::unordered_map<std::string, std::unique_ptr<SceneObject>> m_templates;
    uint64_t m_frame = 0, m_created = 0;
    double m_time = 0, m_delta = 0, m_fixedTime = 0;
    int m_errors = 0;
    bool m_halted = false;
};

inline WorldLocals& CurrentLocals() { return t_world->m_locals; }

}
