#pragma once
// A named value of a state machine. It keeps its kind: what is stored in it is converted.
#include "engine/core/Value.h"
#include <optional>
#include <string>

namespace engine {

// In the order in which a name is looked up when variables of several kinds share it.
enum class eVariable : uint8_t {
    Bool,
    Int,
    Float,
    String,
    SceneObject,
    Color,
    Vector3,
    Object, // any component or scene object
    Material,
    Quaternion,
    Vector2,
    Rect,
    Texture
};

class GraphVariable {
public:
    GraphVariable(std::string name, eVariable kind);
    static std::optional<eVariable> FindKind(std::string_view name); // "bool", "scene_object" ...
    const std::string& Name() const { return m_name; }
    eVariable Kind() const { return m_kind; }
    const Value& Get() const { return m_value; }
    void Set(const Value& value);                  // null empties it; what can't be converted throws a ValueError
    bool Read(std::string_view text);              // from the text of a content file
    uint32_t Changes() const { return m_changes; } // counts every Set

private:
    std::string m_name;
    eVariable m_kind;
    Value m_value;
    uint32_t m_changes = 0;
};

}
