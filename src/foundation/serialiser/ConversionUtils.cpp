#include "foundation/serialiser/ConversionUtils.h"

namespace ZT::ConversionUtils {

engine::Color ConvertToColor(const engine::Value& value)
{
    if (value.Kind() == engine::eKind::Color) return value.To<engine::Color>();
    if (value.Size() < 4 || !value.IsList()) throw engine::ValueError("no colour: " + value.ToText());
    return {value[size_t(0)].ToFloat(), value[1].ToFloat(), value[2].ToFloat(), value[3].ToFloat()};
}

std::map<std::string, std::string> ConvertDict(const engine::Value& object)
{
    std::map<std::string, std::string> texts;
    for (const auto& [key, value] : object.Entries()) texts.emplace(key, value.ToText());
    return texts;
}

}
