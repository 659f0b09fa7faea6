// How objects are made, copied and found.
#include "engine/core/Describe.h"
#include "engine/core/World.h"

namespace engine {

SceneObject& World::Create(std::string name, SceneObject* parent, bool active)
{
    const Type& transform = parent ? parent->m_transform->GetType() : Type::Of<Transform>(); // on a canvas, a place on the canvas
    return Create(std::move(name), transform, parent, active);
}

SceneObject& World::Create(std::string name, const Type& transform, SceneObject* parent, bool active)
{
    auto made = std::make_unique<SceneObject>();
    SceneObject& object = *made;
    object.m_name = std::move(name);
    object.m_parent = parent;
    object.m_scene = parent ? nullptr : m_activeScene;
    object.m_self = active;
    object.m_transform = static_cast<Transform*>(&object.Add(transform));
    (parent ? parent->m_children : m_activeScene->m_roots).push_back(std::move(made));
    object.m_active = active && (!parent || parent->m_active);
    if (object.m_active) Wake(*object.m_transform);
    if (parent) parent->m_transform->OnChildrenChanged();
    return object;
}

// First all objects and components, then the fields. The copy is still asleep.
SceneObject& World::Copy(const SceneObject& original, SceneObject* parent)
{
    CopyMap map;
    auto copy = [&](auto& self, const SceneObject& from, SceneObject* to) -> SceneObject& {
        SceneObject& object = Create(from.m_name, from.m_transform->GetType(), to, false);
        object.m_self = from.m_self;
        object.m_tag = from.m_tag;
        object.m_layer = from.m_layer;
        object.m_static = from.m_static;
        map.Add(from, object, nullptr);
        object.m_components.reserve(from.m_components.size());
        for (const auto& component : from.m_components) {
            Component& made = component.get() == from.m_transform ? *object.m_transform : object.AddAlone(component->GetType());
            map.Add(*component, made, &component->GetType());
        }
        object.m_children.reserve(from.m_children.size());
        for (const auto& child : from.m_children)
            if (!child->m_doomed) self(self, *child, &object);
        return object;
    };
    SceneObject& object = copy(copy, original, parent);
    for (const CopyMap::Pair& pair : map.m_pairs) {
        if (!pair.m_type) continue;
        auto& to = static_cast<Component&>(*pair.m_to);
        const auto& from = static_cast<const Component&>(*pair.m_from);
        to.m_enabled = from.m_enabled;
        for (const Field& field : pair.m_type->m_fields)
            field.m_copy(reinterpret_cast<char*>(&to) + field.m_offset, reinterpret_cast<const char*>(&from) + field.m_offset, map);
    }
    return object;
}

void RepointFields(const Type& type, void* record, const CopyMap& map)
{
    for (const Field& field : type.m_fields) {
        void* owner = static_cast<char*>(record) + field.m_offset;
        field.m_copy(owner, owner, map);
    }
}

SceneObject& World::Instantiate(const SceneObject& original, SceneObject* parent)
{
    SceneObject& object = Copy(original, parent);
    SceneObject* self = &object;
    if (object.m_self && (!parent || parent->m_active)) Activate({&self, 1});
    return object;
}

SceneObject& World::Instantiate(const SceneObject& original, Vector3 position, Quaternion rotation, SceneObject* parent)
{
    SceneObject& object = Copy(original, parent);
    object.m_transform->SetPosition(position);
    object.m_transform->SetRotation(rotation);
    SceneObject* self = &object;
    if (object.m_self && (!parent || parent->m_active)) Activate({&self, 1});
    return object;
}

SceneObject& World::InstantiateAsleep(const SceneObject& original, SceneObject* parent)
{
    SceneObject& object = Copy(original, parent);
    object.m_self = false;
    return object;
}

SceneObject& World::Instantiate(std::string_view path, SceneObject* parent)
{
    const SceneObject* original = FindTemplate(path);
    if (!original) throw std::runtime_error("no template " + std::string(path));
    return Instantiate(*original, parent);
}

void World::ForEachRoot(const std::function<void(SceneObject&)>& visit)
{
    std::vector<Ref<SceneObject>> roots;
    for (auto& scene : m_scenes)
        for (auto& root : scene->m_roots) roots.push_back(root.get());
    for (auto& root : m_lasting->m_roots) roots.push_back(root.get());
    for (const Ref<SceneObject>& root : roots)
        if (SceneObject* object = root; object && !object->m_doomed) visit(*object);
}

std::vector<SceneObject::Found> World::FindAll(const std::type_info& type, bool inactiveToo)
{
    Scratch<SceneObject::Found> found;
    ForEachRoot([&](SceneObject& root) {
        if (root.m_active || inactiveToo) root.CollectBelow(type, inactiveToo, found);
    });
    return {found.begin(), found.end()};
}

SceneObject::Found World::Find(const std::type_info& type, bool inactiveToo)
{
    const auto search = [&](auto& self, const SceneObject& object) -> SceneObject::Found {
        if (object.m_doomed || !(object.m_active || inactiveToo)) return {};
        if (const SceneObject::Found found = object.Get(type); found.m_target) return found;
        for (const auto& child : object.m_children)
            if (const SceneObject::Found found = self(self, *child); found.m_target) return found;
        return {};
    };
    SceneObject::Found result;
    ForEachRoot([&](SceneObject& root) {
        if (!result.m_target) result = search(search, root);
    });
    return result;
}

Ref<Component> World::FindByClassName(std::string_view name, bool inactiveToo)
{
    const Type* type = Type::Find(name);
    return type ? Find(*type->m_info, inactiveToo).m_owner : nullptr;
}

Ref<SceneObject> World::FindActive(const std::function<bool(SceneObject&)>& test)
{
    const auto search = [&](auto& self, SceneObject& object) -> SceneObject* {
        if (!object.m_active || object.m_doomed) return nullptr;
        if (test(object)) return &object;
        for (const auto& child : object.m_children)
            if (SceneObject* found = self(self, *child)) return found;
        return nullptr;
    };
    Ref<SceneObject> result;
    ForEachRoot([&](SceneObject& root) {
        if (!result) result = search(search, root);
    });
    return result;
}

Ref<SceneObject> World::FindObject(std::string_view name)
{
    const size_t slash = name.find('/');
    if (slash == name.npos) return FindActive([name](const SceneObject& object) { return object.m_name == name; });
    const auto find = [&](SceneObject& object) { return object.Find(name.substr(slash + 1)); };
    const Ref<SceneObject> top = FindActive([&](SceneObject& object) {
        if (object.m_name != name.substr(0, slash)) return false;
        const Ref<SceneObject> found = find(object);
        return found && found->m_active;
    });
    return top ? find(*top) : top;
}

Ref<SceneObject> World::FindObjectWithTag(std::string_view tag)
{
    return FindActive([tag](const SceneObject& object) { return object.m_tag == tag; });
}

void World::Broadcast(std::string_view message, const Value& argument)
{
    ForEachRoot([&](SceneObject& root) { root.Broadcast(message, argument); });
}

}
