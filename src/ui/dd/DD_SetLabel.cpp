#include "ui/dd/DD_SetLabel.h"
#include "engine/core/Describe.h"
#include "engine/ui/graphics/Label.h"
#include "foundation/Debug.h"
#include "foundation/text/Localization.h"

namespace ZT {

using engine::Value;

std::string DD_SetLabel::LocaliseVal(const Value& val, const engine::Object* owner, const std::string& keyPrefix,
                                     const std::string& keyPostfix)
{
    if (val.IsNull()) return Debug::LogError("null value passed into DD", owner), "";
    if (!val.IsList()) {
        std::string key = keyPrefix + val.ToText() + keyPostfix;
        return Localization::Exists(key) ? Localization::Get(key) : key;
    }
    if (val.Size() < 2) return Debug::LogError("Nested args invalid", owner), "";
    std::vector<Value> arguments;
    for (const Value& item : val.Items().subspan(1)) arguments.emplace_back(LocaliseVal(item, owner));
    return Localization::Format(keyPrefix + val[0].ToText() + keyPostfix, arguments);
}

void DD_SetLabel::OnVariableUpdated(const Value& val)
{
    Get<engine::Label>()->SetText(val.IsNull() ? "" : LocaliseVal(val, this, m_keyPrefix, m_keyPostfix));
}

const bool DD_SetLabel::g_described =
    engine::Describe<DD_SetLabel>("ZT.DD_SetLabel").Set<&DD_SetLabel::m_keyPrefix>("prefix").Set<&DD_SetLabel::m_keyPostfix>("postfix");

}
