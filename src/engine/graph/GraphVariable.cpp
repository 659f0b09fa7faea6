#include "engine/graph/GraphVariable.h"
#include "engine/core/Words.h"
#include <fmt/format.h>

namespace engine {

static constexpr std::string_view KIND_NAMES[] = {"bool",   "int",      "float",      "string",  "scene_object", "color",  "vector3",
                                                  "object", "material", "quaternion", "vector2", "rect",         "texture"};

GraphVariable::GraphVariable(std::string name, eVariable kind) : m_name(std::move(name)), m_kind(kind) { Set({}); }

std::optional<eVariable> GraphVariable::FindKind(std::string_view name)
{
    const auto found = std::ranges::find(KIND_NAMES, name);
    return found == std::end(KIND_NAMES) ? std::nullopt : std::optional(eVariable(found - KIND_NAMES));
}

// Vectors, colours and the like take their own kind only.
template <class T> static Value Same(const GraphVariable& variable, const Value& value)
{
    if (value.IsNull()) return T();
    if (value.Kind() == Value(T()).Kind()) return value;
    throw ValueError(fmt::format("variable {} can't become {}", variable.Name(), value.ToText()));
}

void GraphVariable::Set(const Value& value)
{
    switch (m_kind) {
    case eVariable::Bool: m_value = value.ToBool(); break;
    case eVariable::Int: m_value = value.ToInt32(); break;
    case eVariable::Float: m_value = value.ToFloat(); break;
    case eVariable::String: m_value = value.ToText(); break;
    case eVariable::Color: m_value = Same<Color>(*this, value); break;
    case eVariable::Vector2: m_value = Same<Vector2>(*this, value); break;
    case eVariable::Vector3: m_value = Same<Vector3>(*this, value); break;
    case eVariable::Quaternion: m_value = Same<Quaternion>(*this, value); break;
    case eVariable::Rect: m_value = Same<Rect>(*this, value); break;
    case eVariable::SceneObject:
    case eVariable::Object:
    case eVariable::Material:
    case eVariable::Texture: m_value = value; break;
    }
    ++m_changes;
}

template <class T> static bool ReadAs(std::string_view text, Value& value)
{
    T read{};
    if (!ReadText(text, read)) return false;
    value = read;
    return true;
}

bool GraphVariable::Read(std::string_view text)
{
    switch (m_kind) {
    case eVariable::Bool: return ReadAs<bool>(text, m_value);
    case eVariable::Int: return ReadAs<int>(text, m_value);
    case eVariable::Float: return ReadAs<float>(text, m_value);
    case eVariable::String: return ReadAs<std::string>(text, m_value);
    case eVariable::Color: return ReadAs<Color>(text, m_value);
    case eVariable::Vector2: return ReadAs<Vector2>(text, m_value);
    case eVariable::Vector3: return ReadAs<Vector3>(text, m_value);
    case eVariable::Quaternion: return ReadAs<Quaternion>(text, m_value);
    case eVariable::Rect: return ReadAs<Rect>(text, m_value);
    default: return false; // objects and assets come at run time
    }
}

}
