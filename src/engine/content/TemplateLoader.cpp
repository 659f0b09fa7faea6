#include "engine/content/TemplateLoader.h"
#include "engine/content/Documents.h"
#include "engine/core/Describe.h"
#include "engine/core/Layers.h"
#include "engine/core/World.h"
#include <fmt/format.h>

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

static const WorldLocal<std::unordered_map<std::string, std::unique_ptr<SceneObject>>> g_templates;
static const WorldLocal<int> g_depth;

TemplateLoader::TemplateLoader(std::string file) { m_scope = {std::move(file), nullptr, {}, true}; }

SceneObject* World::FindTemplate(std::string_view path)
{
    const std::string clean = Assets::CleanPath(path);
    auto& held = (*g_templates)[clean];
    if (held) return held.get();
    const std::string file = clean.empty() ? "" : Assets::FindFile("templates/", clean, {".xml"});
    if (file.empty()) return nullptr;
    std::unique_ptr<SceneObject> original = TemplateLoader::LoadTemplate(clean, file);
    return ((*g_templates)[clean] = std::move(original)).get();
}

std::unique_ptr<SceneObject> TemplateLoader::LoadTemplate(std::string_view, const std::string& file)
{
    SceneObject& root = TemplateLoader(file).Load(nullptr, nullptr);
    return World::Current().Detach(root);
}

std::unique_ptr<SceneObject> TemplateLoader::LoadScene(std::string_view name)
{
    const std::string file = Assets::FindFile("scenes/", Assets::CleanPath(name), {".xml"});
    if (file.empty()) throw std::runtime_error(fmt::format("no scene {}", name));
    return LoadTemplate(name, file);
}

SceneObject& TemplateLoader::Load(SceneObject* parent, const Element* use)
{
    m_scope.m_document = &Documents::Load(m_scope.m_file);
    const Element top = Element::Root(m_scope);
    if (++*g_depth > DEEPEST_USE) top.Fail("templates use each other without end");
    const bool extends = top.Name() == "use";
    Parameters& parameters = m_scope.m_parameters;
    parameters = ParametersOf(top); // what the first element says is meant as it stands
    m_scope.m_hasParameters = true;
    for (const auto& [name, text] : m_given) {
        if (!extends && !parameters.contains(name)) m_user->Fail(fmt::format("{} has no parameter {}", m_user->Text("template"), name));
        parameters[name] = text;
    }
    SceneObject& object = extends ? Extend(top, parent, use) : Build(top, parent, use);
    ReadFields();
    --*g_depth;
    return object;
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
    TemplateLoader loader(file);
    loader.m_given = extends ? m_scope.m_parameters : ParametersOf(use);
    loader.m_user = extends && m_user ? m_user : &use;
    SceneObject& placed = loader.Load(parent, &use);
    SceneObject& inner = loader.m_inner ? *loader.m_inner : placed;
    if (extends) {
        m_root = &placed;
        m_inner = &inner;
        m_scope.m_parameters = loader.m_scope.m_parameters; // all that the other has hold here too
    }
    BuildInside(use, inner);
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
    BuildInside(element, object);
    return object;
}

void TemplateLoader::BuildInside(const Element& element, SceneObject& object)
{
    for (const Element& child : element.Children()) {
        const std::string_view name = child.Name();
        if (name == "object") {
            for (const auto& [attribute, text] : child.Attributes())
                if (!IsPlace(attribute)) child.Fail(fmt::format("an object has no {}", attribute));
            Build(child, &object, nullptr);
        } else if (name == "use") {
            Place(child, &object);
        } else if (name == "inner") {
            m_inner = &object;
        } else if (const Type* type = Type::Find(name); type && type->Is<Component>()) {
            m_fields.emplace_back(&object.Add(*type), child);
        } else {
            child.Fail(fmt::format("unknown component {}", name));
        }
    }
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
        const Field* field = transform.GetType().FindField(name);
        if (!field) element.Fail(fmt::format("{} has no {}", transform.GetType().Name(), name));
        if (!field->m_read(reinterpret_cast<char*>(&transform) + field->m_offset, text, {m_root}))
            element.Fail(fmt::format("{} cannot be \"{}\"", name, text));
    }
}

// Everything exists: paths can be followed.
void TemplateLoader::ReadFields()
{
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

}
