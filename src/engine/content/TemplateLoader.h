#pragma once
// Builds the sleeping originals of templates and scenes from their XML files. Copies are made of them.
//
// <object> nests objects; <use template="UI/Button"> places another template and sets its parameters, which that file's first element
// lists with their usual values; any other element is a component with its fields as attributes, and its records and lists as elements.
// What stands inside a <use> is added to the placed template: to the object that holds <inner/>, else to its first one.
// What stands inside an <at path="Face/Label"> there is added to that object of the placed template.
// A field that refers to an object or a component takes the path from the file's first element ("Garage/List/Content" in a scene), "." for
// that element itself, or "templates/UI/Row" for the original of a template.
// A file whose first element is a <use> is that template with other usual values and with what stands inside.
#include "engine/core/Element.h"
#include "engine/core/SceneObject.h"
#include <memory>
#include <string_view>

namespace engine {

class TemplateLoader {
public:
    static std::shared_ptr<const SceneObject> LoadScene(std::string_view name); // one object that holds the scene's roots

    // Ends the originals of a folder ("Actors"); what they alone used goes with the next Assets::ReleaseUnused. Copies live on, and who needs
    // one again finds it anew: references to the old one read as none.
    static void ReleaseFolder(std::string_view folder);

    explicit TemplateLoader(std::string file, int depth = 0);
    // All objects and components come first, then the fields, whose references may lead to any of them and to other templates.
    std::unique_ptr<SceneObject> BuildObjects();
    void ReadFields();

private:
    SceneObject& Load(SceneObject* parent, const Element* use);
    SceneObject& Extend(const Element& top, SceneObject* parent, const Element* use);
    SceneObject& Place(const Element& use, SceneObject* parent);
    SceneObject& Build(const Element& element, SceneObject* parent, const Element* use);
    void BuildInside(const Element& element, SceneObject& object, SceneObject& placed);
    Component& AddComponent(const Type& type, SceneObject& object);
    void SetPlace(const Element& element, SceneObject& object);
    ElementScope m_scope;
    const int m_depth; // of templates that use each other
    SceneObject *m_root = nullptr, *m_inner = nullptr;
    std::vector<std::unique_ptr<TemplateLoader>> m_used;
    std::vector<std::pair<Component*, Element>> m_fields;
    decltype(ElementScope::m_parameters) m_given; // by the element that uses this file
    const Element* m_user = nullptr;
};

}
