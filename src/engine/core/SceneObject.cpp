#include "engine/core/SceneObject.h"
#include "engine/core/Scratch.h"
#include "engine/core/World.h"

namespace engine {

std::string SceneObject::Path() const { return m_parent ? m_parent->Path() + "/" + m_name : m_name; }

void SceneObject::SetLayer(int layer)
{
    if (layer < 0 || layer > 31) throw std::out_of_range("layers are numbered from 0 to 31");
    m_layer = uint8_t(layer);
}

void SceneObject::SetLayerBelow(int layer)
{
    SetLayer(layer);
    for (auto& child : m_children) child->SetLayerBelow(layer);
}

void SceneObject::SetActive(bool active)
{
    if (m_self == active) return;
    m_self = active;
    SceneObject* self = this;
    if (active && (!m_parent || m_parent->m_active) && !m_template && !m_isEnding)
        World::Current().Activate({&self, 1});
    else if (!active && m_active)
        World::Current().Deactivate(*this);
    if (m_parent) m_parent->m_transform->OnChildrenChanged();
}

Scene* SceneObject::GetScene() const
{
    const SceneObject* root = this;
    while (root->m_parent) root = root->m_parent;
    return root->m_scene;
}

SceneObject& SceneObject::Root()
{
    SceneObject* root = this;
    while (root->m_parent) root = root->m_parent;
    return *root;
}

bool SceneObject::IsBelow(const SceneObject& other) const
{
    for (const SceneObject* object = this; object; object = object->m_parent)
        if (object == &other) return true;
    return false;
}

void SceneObject::SetParent(SceneObject* parent, bool keepWorldPlace)
{
    if (parent == m_parent) return;
    if (m_isEnding || (parent && parent->m_isEnding))
        throw std::logic_error("what is ending keeps its parent and gets no children: " + m_name);
    if (parent && parent->IsBelow(*this)) throw std::logic_error("an object can't be below itself: " + m_name);
    World& world = World::Current();
    const Vector3 position = m_transform->Position(), scale = m_transform->LossyScale();
    const Quaternion rotation = m_transform->Rotation();
    Scene* scene = parent ? nullptr : GetScene() ? GetScene() : world.m_activeScene;
    std::unique_ptr<SceneObject> held = world.Detach(*this);
    m_parent = parent;
    m_scene = scene;
    (parent ? parent->m_children : scene->m_roots).push_back(std::move(held));
    m_transform->MarkMoved();
    if (parent) parent->m_transform->OnChildrenChanged();
    if (keepWorldPlace) {
        const Vector3 above = parent ? parent->m_transform->LossyScale() : Vector3(1, 1, 1);
        auto divide = [](float a, float b) { return b != 0 ? a / b : a; };
        m_transform->SetPosition(position);
        m_transform->SetRotation(rotation);
        m_transform->SetLocalScale({divide(scale.x, above.x), divide(scale.y, above.y), divide(scale.z, above.z)});
    }
    const bool active = m_self && (!parent || parent->m_active) && !m_template;
    SceneObject* self = this;
    if (active && !m_active)
        world.Activate({&self, 1});
    else if (!active && m_active)
        world.Deactivate(*this);
}

int SceneObject::SiblingIndex() const
{
    const auto& siblings = World::SiblingsOf(*this);
    return int(std::ranges::find(siblings, this, &std::unique_ptr<SceneObject>::get) - siblings.begin());
}

void SceneObject::SetSiblingIndex(int index)
{
    auto& siblings = World::SiblingsOf(*this);
    const int from = SiblingIndex(), to = std::clamp(index, 0, int(siblings.size()) - 1);
    const auto first = siblings.begin();
    if (from < to)
        std::rotate(first + from, first + from + 1, first + to + 1);
    else
        std::rotate(first + to, first + from, first + from + 1);
    if (m_parent) m_parent->m_transform->OnChildrenChanged();
}

Ref<SceneObject> SceneObject::Find(std::string_view path)
{
    const size_t end = std::min(path.find('/'), path.size());
    for (auto& child : m_children) {
        if (child->m_name != path.substr(0, end)) continue;
        if (end == path.size()) return child.get();
        if (Ref<SceneObject> found = child->Find(path.substr(end + 1))) return found;
    }
    return {};
}

Ref<SceneObject> SceneObject::FindBelow(std::string_view name)
{
    for (auto& child : m_children) {
        if (child->m_name == name) return child.get();
        if (Ref<SceneObject> found = child->FindBelow(name)) return found;
    }
    return {};
}

Component* SceneObject::Get(const Type& type) const { return Get(*type.m_info).m_owner; }

SceneObject::Found SceneObject::Get(const std::type_info& type) const
{
    for (auto& component : m_components)
        if (void* target = component->m_type->Cast(component.get(), type); target && !component->m_doomed) return {target, component.get()};
    return {};
}

SceneObject::Found SceneObject::GetBelow(const std::type_info& type, bool inactiveToo) const
{
    if (Found found = Get(type); found.m_target) return found;
    for (auto& child : m_children)
        if (child->m_active || inactiveToo)
            if (Found found = child->GetBelow(type, inactiveToo); found.m_target) return found;
    return {};
}

SceneObject::Found SceneObject::GetAbove(const std::type_info& type) const
{
    for (const SceneObject* object = this; object; object = object->m_parent)
        if (Found found = object->Get(type); found.m_target) return found;
    return {};
}

void SceneObject::CollectOwn(const std::type_info& type, bool, Scratch<Found>& found) const
{
    for (auto& component : m_components)
        if (void* target = component->m_type->Cast(component.get(), type); target && !component->m_doomed)
            found.push_back({target, component.get()});
}

void SceneObject::CollectBelow(const std::type_info& type, bool inactiveToo, Scratch<Found>& found) const
{
    if (m_doomed) return;
    CollectOwn(type, inactiveToo, found);
    for (auto& child : m_children)
        if (child->m_active || inactiveToo) child->CollectBelow(type, inactiveToo, found);
}

Component& SceneObject::Add(const Type& type)
{
    if (type.m_filledBy) return Add(*type.m_filledBy);
    for (const Type* required : type.m_required)
        if (!Get(*required)) Add(*required).m_isCompanion = true;
    return AddAlone(type);
}

Component& SceneObject::AddAlone(const Type& type)
{
    World& world = World::Current();
    Component& component = *m_components.emplace_back(type.Make<Component>());
    component.m_type = &type;
    component.m_object = this;
    component.m_place = uint64_t(type.m_order + 32768) << 48 | ++world.m_created;
    if (m_active) world.Wake(component);
    return component;
}

void SceneObject::Send(std::string_view message, const Value& argument)
{
    if (!m_active) return;
    Scratch<Component*> receivers; // a handler may add and destroy some; their memory stays until the frame's end
    for (const auto& component : m_components)
        if (component->GetType().FindMessage(message)) receivers.push_back(component.get());
    for (Component* component : receivers)
        if (!component->HasEnded()) World::Current().Guard(*component, [&] { component->Call(message, argument); });
}

void SceneObject::Send(std::string_view message) { Send(message, Value()); }

void SceneObject::Broadcast(std::string_view message, const Value& argument)
{
    if (!m_active) return;
    Send(message, argument);
    Scratch<Ref<SceneObject>> children; // a handler may change their order
    for (const auto& child : m_children) children.push_back(child.get());
    for (const Ref<SceneObject>& child : children)
        if (child) child->Broadcast(message, argument);
}

void SceneObject::Broadcast(std::string_view message) { Broadcast(message, Value()); }

// Components

Component::~Component() { StopTasks(); }

void Component::SetEnabled(bool enabled)
{
    m_enabled = enabled;
    if (!m_awake || !m_object->IsActive()) return;
    if (enabled)
        World::Current().Wake(*this);
    else
        World::Current().Halt(*this);
}

bool Component::Call(std::string_view name, const Value& argument)
{
    const Message* message = m_type->FindMessage(name);
    if (message) message->m_call(reinterpret_cast<char*>(this) + message->m_offset, *this, argument);
    return message;
}

void Component::StartTask(TaskHandle& handle, Task task)
{
    if (!m_object->IsActive()) {
        World::Current().Report(*this, std::make_exception_ptr(std::logic_error("no task starts on an inactive object")));
        return;
    }
    World::Current().m_tasks.Start(handle, this, m_firstTask, std::move(task));
}

void Component::Stop(TaskHandle& handle)
{
    if (TaskRun* run = handle.Run()) World::Current().m_tasks.Stop(*run);
}

void Component::StopTasks()
{
    while (m_firstTask) World::Current().m_tasks.Stop(*m_firstTask);
}

}
