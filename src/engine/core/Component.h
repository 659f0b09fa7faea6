#pragma once
// What game code derives from. This is all that the header of a component needs.
#include "engine/core/Object.h"
#include "engine/core/Task.h"
#include <string>

namespace engine {

class SceneObject;
class Transform;
class Type;
class Value;

class Component : public Object {
public:
    ~Component() override;
    SceneObject& Owner() const { return *m_object; }
    Transform& GetTransform() const;
    const std::string& Name() const; // the owner's
    const Type& GetType() const { return *m_type; }
    bool IsEnabled() const { return m_enabled; }
    bool IsRunning() const { return m_running; } // awake, enabled and active
    void SetEnabled(bool enabled);               // its tasks go on
    template <class T> Ref<T> Get() const;
    template <class T> Ref<T> GetBelow(bool inactiveToo = false) const; // itself first, depth first
    template <class T> Ref<T> GetAbove() const;                         // itself first, nearest first, inactive ones too

    // Calls the operation of exactly that name, also on an inactive object; false when there is none.
    bool Call(std::string_view name, const Value& argument);

    // The first part runs inside the call. The form with a handle sets it first, so that the task may already replace it. On an inactive
    // object none starts, which is logged.
    void StartTask(TaskHandle& handle, Task task);
    TaskHandle StartTask(Task task)
    {
        TaskHandle handle;
        StartTask(handle, std::move(task));
        return handle;
    }
    void Stop(TaskHandle& handle);
    void StopTasks();

    // A class overrides what it needs; nothing else is ever called. These stay public here: that is how the type table sees an override.
    virtual void Awake() {}
    virtual void OnEnable() {}
    virtual void Start() {}
    virtual void Update() {}
    virtual void LateUpdate() {}
    virtual void FixedUpdate() {}
    virtual void OnDisable() {}
    virtual void OnDestroy() {}
    virtual void OnApplicationPause(bool paused) { (void)paused; }
    virtual void OnApplicationQuit() {} // before the world ends, while everything still stands

private:
    friend class World;
    friend class SceneObject;
    friend class Tasks;
    friend class TemplateLoader;
    const Type* m_type = nullptr;
    SceneObject* m_object = nullptr;
    TaskRun* m_firstTask = nullptr;
    uint64_t m_place = 0; // order number, then creation
    bool m_enabled = true, m_awake = false, m_running = false, m_started = false, m_listed = false, m_doomed = false;
    bool m_isCompanion = false; // added for another one
};

}
