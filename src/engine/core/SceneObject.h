#pragma once
// A named thing in a scene: a place in the tree of objects and the components that make it what it is.
#include "engine/core/Component.h"
#include "engine/core/Scratch.h"
#include "engine/core/Type.h"
#include <memory>
#include <span>
#include <string>
#include <vector>

namespace engine {

class Scene;
class Transform;

class SceneObject : public Object {
public:
    const std::string& Name() const { return m_name; }
    void SetName(std::string name) { m_name = std::move(name); }
    std::string Path() const; // "Root/Layer/Button"
    const std::string& Tag() const { return m_tag; }
    void SetTag(std::string tag) { m_tag = std::move(tag); }
    int Layer() const { return m_layer; } // 0 to 31, see Layers.h
    void SetLayer(int layer);
    void SetLayerBelow(int layer); // this and all below it
    bool IsStatic() const { return m_static; }
    void SetStatic(bool isStatic) { m_static = isStatic; }
    bool IsActiveSelf() const { return m_self; }
    bool IsActive() const { return m_active; } // in the hierarchy
    void SetActive(bool active);               // its branch wakes, or halts and loses its tasks, before the call returns
    bool IsTemplate() const { return m_template; }
    Scene* GetScene() const; // none for a template's original

    Transform& GetTransform() const { return *m_transform; }
    Ref<SceneObject> Parent() const { return m_parent; }
    SceneObject& Root();
    bool IsBelow(const SceneObject& other) const; // or the same
    // Keeps the place in the world, or else the place in the parent. None makes it a root of its scene.
    void SetParent(SceneObject* parent, bool keepWorldPlace = true);
    std::span<const std::unique_ptr<SceneObject>> Children() const { return m_children; }
    size_t ChildCount() const { return m_children.size(); }
    SceneObject& Child(size_t index) const { return *m_children.at(index); }
    int SiblingIndex() const;
    void SetSiblingIndex(int index);
    Ref<SceneObject> Find(std::string_view path);      // "Layer/Button": direct children by name, inactive ones too
    Ref<SceneObject> FindBelow(std::string_view name); // anywhere below, depth first

    std::span<const std::unique_ptr<Component>> Components() const { return m_components; }
    // By class, base class or interface, in component order; using a missing one throws.
    template <class T> Ref<T> Get() const { return Get(typeid(T)).template As<T>(); }
    template <class T> Ref<T> GetBelow(bool inactiveToo = false) const { return GetBelow(typeid(T), inactiveToo).template As<T>(); }
    template <class T> Ref<T> GetAbove() const { return GetAbove(typeid(T)).template As<T>(); }
    template <class T> Scratch<Ref<T>> GetAll() const { return Collect<T>(&SceneObject::CollectOwn, false); }
    template <class T> Scratch<Ref<T>> GetAllBelow(bool inactiveToo = false) const
    {
        return Collect<T>(&SceneObject::CollectBelow, inactiveToo);
    }
    Component* Get(const Type& type) const;
    template <class T> T& Add() { return static_cast<T&>(Add(Type::Of<T>())); }
    Component& Add(const Type& type); // with the companions that its class requires
    template <class T> T& GetOrAdd()
    {
        T* found = Get<T>();
        return found ? *found : Add<T>();
    }

    // To every component that handles the name; a missing receiver is fine. Inactive objects are skipped, disabled components are not.
    void Send(std::string_view message, const Value& argument);
    void Send(std::string_view message);
    void Broadcast(std::string_view message, const Value& argument); // and everything below it
    void Broadcast(std::string_view message);

private:
    friend class World;
    friend class Component;
    friend class TemplateLoader;
    struct Found {
        void* m_target = nullptr;
        Component* m_owner = nullptr;
        template <class T> Ref<T> As() const { return {static_cast<T*>(m_target), m_owner}; }
    };
    Component& AddAlone(const Type& type);
    Found Get(const std::type_info& type) const;
    Found GetBelow(const std::type_info& type, bool inactiveToo) const;
    Found GetAbove(const std::type_info& type) const;
    void CollectOwn(const std::type_info& type, bool inactiveToo, Scratch<Found>& found) const;
    void CollectBelow(const std::type_info& type, bool inactiveToo, Scratch<Found>& found) const;
    template <class T, class F> Scratch<Ref<T>> Collect(F collect, bool inactiveToo) const
    {
        Scratch<Found> found;
        (this->*collect)(typeid(T), inactiveToo, found);
        Scratch<Ref<T>> result;
        result.reserve(found.size());
        for (const Found& one : found) result.push_back(one.As<T>());
        return result;
    }

    std::string m_name, m_tag;
    SceneObject* m_parent = nullptr;
    Scene* m_scene = nullptr; // of a root
    Transform* m_transform = nullptr;
    uint8_t m_layer = 0;
    bool m_self = true, m_active = false, m_doomed = false, m_isEnding = false, m_detached = false, m_template = false, m_static = false;
    std::vector<std::unique_ptr<SceneObject>> m_children;
    std::vector<std::unique_ptr<Component>> m_components;
};

inline const std::string& Component::Name() const { return m_object->Name(); }
inline Transform& Component::GetTransform() const { return m_object->GetTransform(); }
template <class T> Ref<T> Component::Get() const { return m_object->Get<T>(); }
template <class T> Ref<T> Component::GetBelow(bool inactiveToo) const { return m_object->GetBelow<T>(inactiveToo); }
template <class T> Ref<T> Component::GetAbove() const { return m_object->GetAbove<T>(); }

}
