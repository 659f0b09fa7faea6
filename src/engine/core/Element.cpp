#include "engine/core/Element.h"
#include "engine/core/Type.h"
#include "engine/core/Words.h"
#include <fmt/format.h>
#include <pugixml.hpp>

namespace engine {

Element Element::Root(const ElementScope& scope) { return {scope, scope.m_document->document_element().internal_object()}; }

std::string_view Element::Name() const { return pugi::xml_node(m_node).name(); }

const char* Element::Find(std::string_view attribute) const
{
    for (const pugi::xml_attribute one : pugi::xml_node(m_node).attributes()) {
        if (one.name() != attribute) continue;
        const char* text = one.value();
        if (!m_scope->m_hasParameters || text[0] != '$' || !text[1]) return text; // a lone one is a dollar
        const auto found = m_scope->m_parameters.find(std::string_view(text + 1));
        if (found == m_scope->m_parameters.end()) Fail(fmt::format("no parameter {}", text + 1));
        return found->second.c_str();
    }
    return nullptr;
}

std::string Element::Text(std::string_view attribute, std::string_view usual) const
{
    const char* text = Find(attribute);
    return text ? text : std::string(usual);
}

std::string Element::NeededText(std::string_view attribute) const
{
    const char* text = Find(attribute);
    if (!text) Fail(fmt::format("{} needs {}", Name(), attribute));
    return text;
}

double Element::Number(std::string_view attribute, double usual) const
{
    const char* text = Find(attribute);
    if (text && !ReadText(text, usual)) Fail(fmt::format("{} cannot be \"{}\"", attribute, text));
    return usual;
}

bool Element::Flag(std::string_view attribute, bool usual) const
{
    const char* text = Find(attribute);
    if (text && !ReadText(text, usual)) Fail(fmt::format("{} cannot be \"{}\"", attribute, text));
    return usual;
}

std::vector<std::pair<std::string_view, std::string_view>> Element::Attributes() const
{
    std::vector<std::pair<std::string_view, std::string_view>> attributes;
    for (const pugi::xml_attribute one : pugi::xml_node(m_node).attributes()) attributes.emplace_back(one.name(), Find(one.name()));
    return attributes;
}

std::vector<Element> Element::Children() const
{
    std::vector<Element> children;
    for (const pugi::xml_node child : pugi::xml_node(m_node).children())
        if (child.type() == pugi::node_element) children.emplace_back(*m_scope, child.internal_object());
    return children;
}

int Element::Line() const
{
    const ptrdiff_t offset = pugi::xml_node(m_node).offset_debug();
    std::string text(size_t(std::max<ptrdiff_t>(offset, 0)), '\0');
    if (FILE* file = std::fopen(m_scope->m_file.c_str(), "rb")) {
        text.resize(std::fread(text.data(), 1, text.size(), file));
        std::fclose(file);
    }
    return 1 + int(std::ranges::count(text, '\n'));
}

void Element::Fail(const std::string& what) const { throw ContentError(fmt::format("{}:{}: {}", m_scope->m_file, Line(), what)); }

const Field& Element::NeededField(const Type& type, std::string_view name) const
{
    if (const Field* field = type.FindField(name)) return *field;
    std::vector<std::string_view> names;
    for (const Field& field : type.m_fields) names.push_back(field.m_name);
    Fail(fmt::format("{} has no field {}, only {}", type.Name(), name, names.empty() ? "none" : fmt::format("{}", fmt::join(names, ", "))));
}

void Element::ReadField(const Field& field, void* place, std::string_view text, const ReadContext& context) const
{
    if (!field.m_read) Fail(fmt::format("{} is written as an element", field.m_name));
    if (field.m_read(place, text, context)) return;
    Fail(fmt::format("{} cannot be \"{}\"{}", field.m_name, text, field.m_allowed ? ", only " + field.m_allowed() : ""));
}

void Element::ReadInto(const Type& type, void* object, const ReadContext& context, bool (*skip)(std::string_view)) const
{
    for (const auto& [name, text] : Attributes()) {
        if (skip && skip(name)) continue;
        const Field& field = NeededField(type, name);
        ReadField(field, static_cast<char*>(object) + field.m_offset, text, context);
    }
    for (const Element& child : Children()) {
        if (skip && skip(child.Name())) continue;
        const Field* field = type.FindField(child.Name());
        if (!field || !field->m_readElement) child.Fail(fmt::format("{} has no records {}", type.Name(), child.Name()));
        field->m_readElement(static_cast<char*>(object) + field->m_offset, child, context);
    }
}

}
