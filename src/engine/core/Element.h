#pragma once
// One element of an XML content file, as loaders and described fields see it: with its parameters filled in, and its file and line at
// hand when something is wrong.
#include <functional>
#include <map>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

namespace pugi {
class xml_document;
struct xml_node_struct;
}

namespace engine {

class SceneObject;
class Type;
struct Field;

class ContentError : public std::runtime_error {
    using std::runtime_error::runtime_error;
};

// Where the paths of references start: the root of the file that they stand in. None in files that build no objects.
struct ReadContext {
    SceneObject* m_root = nullptr;
};

struct ElementScope {
    std::string m_file;
    const pugi::xml_document* m_document = nullptr;
    std::map<std::string, std::string, std::less<>> m_parameters; // what "$name" stands for
    bool m_hasParameters = false;                                 // false: a "$" is nothing special in this file
};

class Element {
public:
    Element(const ElementScope& scope, pugi::xml_node_struct* node) : m_scope(&scope), m_node(node) {}
    static Element Root(const ElementScope& scope);

    std::string_view Name() const;
    const char* Find(std::string_view attribute) const; // none when absent
    std::string Text(std::string_view attribute, std::string_view usual = {}) const;
    std::string NeededText(std::string_view attribute) const;          // its absence is an error in the file
    double Number(std::string_view attribute, double usual = 0) const; // anything else is an error in the file
    bool Flag(std::string_view attribute, bool usual = false) const;
    std::vector<std::pair<std::string_view, std::string_view>> Attributes() const;
    std::vector<Element> Children() const; // elements only
    int Line() const;
    const std::string& File() const { return m_scope->m_file; }
    [[noreturn]] void Fail(const std::string& what) const;

    const Field& NeededField(const Type& type, std::string_view name) const; // its absence is an error in the file
    void ReadField(const Field& field, void* place, std::string_view text, const ReadContext& context) const;
    // Attributes and inner elements into the described fields of an object. Names for which skip is true are somebody else's.
    void ReadInto(const Type& type, void* object, const ReadContext& context, bool (*skip)(std::string_view name) = nullptr) const;

private:
    const ElementScope* m_scope;
    pugi::xml_node_struct* m_node;
};

}
