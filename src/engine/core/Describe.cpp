#include "engine/core/Describe.h"

namespace engine {

template <class T> static bool ReadNumber(std::string_view text, T& value)
{
    auto read = std::from_chars(text.data(), text.data() + text.size(), value);
    return read.ec == std::errc() && read.ptr == text.data() + text.size();
}
bool ReadText(std::string_view text, bool& value)
{
    value = text == "true";
    return value || text == "false";
}
bool ReadText(std::string_view text, int& value) { return ReadNumber(text, value); }
bool ReadText(std::string_view text, int64_t& value) { return ReadNumber(text, value); }
bool ReadText(std::string_view text, float& value) { return ReadNumber(text, value); }
bool ReadText(std::string_view text, double& value) { return ReadNumber(text, value); }
bool ReadText(std::string_view text, std::string& value)
{
    value = text;
    return true;
}

Object* ReadPath(std::string_view path, const std::type_info& type, const ReadContext& context, void*& target)
{
    SceneObject* object = path == "." ? &context.m_root : context.m_root.Find(path);
    if (!object || type == typeid(SceneObject)) {
        target = object;
        return object;
    }
    for (auto& component : object->Components())
        if ((target = component->GetType().Cast(component.get(), type))) return component.get();
    return nullptr;
}

bool NextWord(std::string_view& text, std::string_view& word)
{
    if (text.empty()) return false;
    word = text.substr(0, text.find(' '));
    text.remove_prefix(std::min(word.size() + 1, text.size()));
    return true;
}

void Type::AddField(const Field& field) { m_fields.push_back(field); }
void Type::AddMessage(const Message& message) { m_messages.push_back(message); }

}
