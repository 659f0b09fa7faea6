#include "engine/content/TemplateLoader.h"
#include "engine/content/Documents.h"
#include "engine/core/Describe.h"
#include "engine/core/Layers.h"
#include "engine/core/World.h"
#include <fmt/format.h>
#include <ranges>

namespace engine {

// What an <object> says of itself. Everything else on a file's first element is a parameter.
static constexpr std::string_view PLACE[] = {"name", "rect", "active", "tag", "layer", "static", "position", "rotation", "scale"};
static bool IsPlace(std::string_view attribute) { return std::ranges::find(PLACE, attribute) != std::end(PLACE); }
static constexpr int DEEPEST_USE = 32;

using Parameters = decltype(ElementScope::m_parameters);
static Parameters ParametersOf(const Element& element)
{
    Parameters parameters;
    for (const auto& [name, text] : element.Attributes())
        if (!IsPlace(name) && name != "template") parameters.emplace(name, text);
    return parameters;
}

static std::string NamesOf(const Parameters& parameters)
{
    return parameters.empty() ? "none" : fmt::format("{}", fmt::join(std::views::keys(parameters), ", "));
}

static const WorldLocal<std::unordered_map<std::string, std::unique_ptr<SceneObject>>> g_templates;

TemplateLoader::TemplateLoader(std::string file, int depth) : m_scope{std::move(file), nullptr, {}, false}, m_depth(depth) {}

SceneObject* World::FindTemplate(std::string_view path)
{
    const std::string key = Assets::KeyOf(path);
    if (const auto held = g_templates->find(key); held != g_templates->end()) return held->second.get();
    const std::string file = Assets::FindFile("templates/", Assets::CleanPath(path), {".xml"});
    if (file.empty()) return nullptr;
    TemplateLoader loader(file);
    SceneObject* original = g_templates->emplace(key, loader.BuildObjects()).first->second.get();
    try {
        loader.ReadFields(); // templates may refer to each other
    } catch (...) {
        g_templates->erase(key);
        throw;
    }
    return original;
}

void TemplateLoader::ReleaseFolder(std::string_view folder)
{
    const std::string prefix = Assets::KeyOf(folder) + "/";
    std::erase_if(*g_templates, [&](const auto& entry) { return entry.first.starts_with(prefix); });
}

std::unique_ptr<SceneObject> TemplateLoader::BuildObjects()
{
    try {
        Load(nullptr, nullptr);
    } catch (...) {
        const TemplateLoader* first = this; // of those that extend each other, the one that got as far as to make the root
        while (!first->m_root && !first->m_used.empty()) first = first->m_used.front().get();
        if (first->m_root) World::Current().DestroyNow(*first->m_root);
        throw;
    }
    return World::Current().Detach(*m_root);
}

// A scene that comes again is kept from then on; most come once.
std::shared_ptr<const SceneObject> TemplateLoader::LoadScene(std::string_view name)
{
    static const WorldLocal<std::unordered_map<std::string, std::shared_ptr<const SceneObject>>> g_scenes;
    const std::string file = Assets::FindFile("scenes/", Assets::CleanPath(name), {".xml"});
    if (file.empty()) throw std::runtime_error(fmt::format("no scene {}", name));
    const auto [known, isNew] = g_scenes->try_emplace(file);
    if (known->second) return known->second;
    TemplateLoader loader(file);
    std::shared_ptr<const SceneObject> scene = loader.BuildObjects();
    loader.ReadFields();
    if (!isNew) (*g_scenes)[file] = scene;
    return scene;
}

SceneObject& TemplateLoader::Load(SceneObject* parent, const Element* use)
{
    m_scope.m_document = &Documents::Load(m_scope.m_file);
    const Element top = Element::Root(m_scope);
    if (m_depth > DEEPEST_USE) top.Fail("templates use each other without end");
    const bool extends = top.Name() == "use";
    Parameters& parameters = m_scope.m_parameters;
    parameters = ParametersOf(top); // what the first element says is meant as it stands
    m_scope.m_hasParameters = true;
    for (const auto& [name, text] : m_given) {
        if (!extends && !parameters.contains(name))
            m_user->Fail(fmt::format("{} has no parameter {}, only {}", m_user->Text("template"), name, NamesOf(parameters)));
        parameters[name] = text;
    }
    return extends ? Extend(top, parent, use) : Build(top, parent, use);
}

SceneObject& TemplateLoader::Extend(const Element& top, SceneObject* parent, const Element* use)
{
    SceneObject& object = Place(top, parent);
    if (!use) return object;
    object.m_name = use->Text("name", object.m_name);
    SetPlace(*use, object);
    return object;
}

SceneObject& TemplateLoader::Place(const Element& use, SceneObject* parent)
{
    const std::string path = use.NeededText("template");
    const std::string file = Assets::FindFile("templates/", Assets::CleanPath(path), {".xml"});
    if (file.empty()) use.Fail(fmt::format("no template {}", path));
    const bool extends = !m_root;
    TemplateLoader& loader = *m_used.emplace_back(std::make_unique<TemplateLoader>(file, m_depth + 1));
    loader.m_given = extends ? m_scope.m_parameters : ParametersOf(use);
    loader.m_user = extends && m_user ? m_user : &use;
    SceneObject& placed = loader.Load(parent, &use);
    SceneObject& inner = loader.m_inner ? *loader.m_inner : placed;
    if (extends) {
        m_root = &placed;
        m_inner = &inner;
        m_scope.m_parameters = loader.m_scope.m_parameters; // all that the other has hold here too
    }
    BuildInside(use, inner, placed);
    return placed;
}

SceneObject& TemplateLoader::Build(const Element& element, SceneObject* parent, const Element* use)
{
    World& world = World::Current();
    const char* name = use && use->Find("name") ? use->Find("name") : element.Find("name");
    const bool isOnCanvas = element.Find("rect") || (use && use->Find("rect"));
    const Type* rect = isOnCanvas ? Type::Find("RectTransform") : nullptr;
    SceneObject& object = rect ? world.Create(name ? name : "", *rect, parent, false) : world.Create(name ? name : "", parent, false);
    object.m_template = true;
    if (!m_root) m_root = &object;
    object.m_self = true;
    SetPlace(element, object);
    if (use) SetPlace(*use, object);
    BuildInside(element, object, object);
    return object;
}

void TemplateLoader::BuildInside(const Element& element, SceneObject& object, SceneObject& placed)
{
    for (const Element& child : element.Children()) {
        const std::string_view name = child.Name();
        if (name == "object") {
            for (const auto& [attribute, text] : child.Attributes())
                if (!IsPlace(attribute)) child.Fail(fmt::format("an object has no {}", attribute));
            Build(child, &object, nullptr);
        } else if (name == "use") {
            Place(child, &object);
        } else if (name == "at") {
            const std::string path = child.NeededText("path");
            const Ref<SceneObject> part = path == "." ? Ref<SceneObject>(&placed) : placed.Find(path); // where <inner/> is not
            if (!part) child.Fail(fmt::format("{} has no {}", placed.Name(), path));
            BuildInside(child, *part, *part);
        } else if (name == "inner") {
            m_inner = &object;
        } else if (const Type* type = Type::Find(name); type && type->Is<Component>()) {
            m_fields.emplace_back(&AddComponent(*type, object), child);
        } else {
            child.Fail(fmt::format("unknown component {}{}", name, Type::Meant(name, typeid(Component))));
        }
    }
}

// One that came along with another, which needs it, is the one that is meant.
Component& TemplateLoader::AddComponent(const Type& type, SceneObject& object)
{
    for (const auto& component : object.m_components)
        if (component->m_type == &type && std::exchange(component->m_isCompanion, false)) return *component;
    return object.Add(type);
}

void TemplateLoader::SetPlace(const Element& element, SceneObject& object)
{
    object.m_self = element.Flag("active", object.m_self);
    object.m_static = element.Flag("static", object.m_static);
    object.m_tag = element.Text("tag", object.m_tag);
    if (const char* layer = element.Find("layer")) {
        const int number = Layers::Find(layer);
        if (number < 0) element.Fail(fmt::format("no layer {}", layer));
        object.m_layer = uint8_t(number);
    } else if (object.m_parent && object.m_layer == 0) {
        object.m_layer = object.m_parent->m_layer;
    }
    Transform& transform = object.GetTransform();
    for (const char* name : {"rect", "position", "rotation", "scale"}) {
        const char* text = element.Find(name);
        if (!text) continue;
        const Field& field = element.NeededField(transform.GetType(), name);
        element.ReadField(field, reinterpret_cast<char*>(&transform) + field.m_offset, text, {m_root});
    }
}

void TemplateLoader::ReadFields()
{
    for (const auto& used : m_used) used->ReadFields();
    for (const auto& [component, element] : m_fields) {
        component->SetEnabled(element.Flag("enabled", true));
        element.ReadInto(component->GetType(), component, {m_root}, [](std::string_view name) { return name == "enabled"; });
    }
}

Object* FindByPath(std::string_view path, const std::type_info& type, const ReadContext& context, void*& target)
{
    SceneObject* object = nullptr;
    if (path.starts_with("templates/"))
        object = World::Current().FindTemplate(path.substr(10));
    else if (context.m_root)
        object = path == "." ? context.m_root : context.m_root->Find(path).Get();
    target = object;
    if (!object || type == typeid(SceneObject)) return object;
    for (const auto& component : object->Components())
        if ((target = component->GetType().Cast(component.get(), type))) return component.get();
    return nullptr;
}

std::string PathTo(const std::type_info& type)
{
    const Type* described = Type::Find(type);
    if (described && described->m_filledBy) described = described->m_filledBy; // which is what content names
    return fmt::format("the path from the file's first element to {}", described ? described->Name() : "an object");
}

}
