#include "engine/core/Describe.h"
#include <pugixml.hpp>
#include <stdexcept>

namespace engine {

// Builds the original of a template from its file: an object that never wakes, of which copies are made.
class Loader {
public:
    Loader(World& world, std::string path) : m_world(world), m_path(std::move(path)) {}

    SceneObject& Load(SceneObject* parent, const pugi::xml_node use)
    {
        const std::string file = m_world.m_content + "/templates/" + m_path + ".xml";
        pugi::xml_document document;
        const auto result = document.load_file(file.c_str());
        m_file = file;
        if (!result) Fail(result.offset, result.description());
        m_use = use;
        m_top = document.first_child();
        for (const auto attribute : use.attributes())
            if (std::string_view name = attribute.name(); name != "template" && !m_top.attribute(attribute.name()))
                Fail(0, "no parameter " + std::string(name));
        SceneObject& root = Build(m_top, parent);
        for (auto& [component, node] : m_fields) { // everything exists: paths can be followed
            for (auto attribute : node.attributes()) {
                const Field* field = component->GetType().FindField(attribute.name());
                if (!field) Fail(node.offset_debug(), std::string(node.name()) + " has no field " + attribute.name());
                if (!field->m_read(*component, Text(attribute), {root}))
                    Fail(node.offset_debug(), std::string(attribute.name()) + " cannot be \"" + Text(attribute) + '"');
            }
        }
        return root;
    }

private:
    SceneObject& Build(const pugi::xml_node node, SceneObject* parent)
    {
        const pugi::xml_node named = node == m_top && m_use.attribute("name") ? m_use : node;
        SceneObject& object = m_world.Create(named.attribute("name").value(), parent, node.attribute("active").as_bool(true));
        object.m_active = false;
        object.m_template = true;
        for (const pugi::xml_node child : node.children()) {
            const std::string_view name = child.name();
            if (child.type() != pugi::node_element) continue;
            if (name == "object")
                Build(child, &object);
            else if (name == "use")
                Loader(m_world, child.attribute("template").value()).Load(&object, child);
            else if (const Type* type = Type::Find(name))
                m_fields.emplace_back(&object.Add(*type), child);
            else
                Fail(child.offset_debug(), "unknown component " + std::string(name));
        }
        return object;
    }
    // "$text" is a parameter: the template's first element gives its usual value, a <use> may give another.
    const char* Text(const pugi::xml_attribute attribute) const
    {
        if (attribute.value()[0] != '$') return attribute.value();
        const char* name = attribute.value() + 1;
        return (m_use.attribute(name) ? m_use : m_top).attribute(name).value();
    }
    [[noreturn]] void Fail(ptrdiff_t offset, const std::string& what) const
    {
        std::string text;
        if (FILE* file = std::fopen(m_file.c_str(), "rb")) {
            text.resize(size_t(offset));
            text.resize(std::fread(text.data(), 1, text.size(), file));
            std::fclose(file);
        }
        throw std::runtime_error(m_file + ":" + std::to_string(1 + std::ranges::count(text, '\n')) + ": " + what);
    }
    World& m_world;
    std::string m_path, m_file;
    pugi::xml_node m_use, m_top;
    std::vector<std::pair<Component*, pugi::xml_node>> m_fields;
};

SceneObject& World::Instantiate(const std::string& path, SceneObject* parent)
{
    auto& original = m_templates[path];
    if (!original) original = Detach(Loader(*this, path).Load(nullptr, {}));
    SceneObject& object = Instantiate(*original, parent);
    return object;
}

}
