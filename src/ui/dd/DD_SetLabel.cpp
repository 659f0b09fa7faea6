/*
 * Turns a value into label text by looking up its key in the localisation table, with a prefix and
 * postfix around it. A list is a pattern followed by arguments, and these go through LocaliseVal
 * again, so lists can be nested.
 */
#include "ui/dd/DD_SetLabel.h"
#include "engine/core/Describe.h"
#include "engine/ui/graphics/Label.h"
#include "foundation/Debug.h"
#include "foundation/text/Localization.h"

namespace ZT {

using engine::Value;

engine::BriefText DD_SetLabel::LocaliseVal(const Value& val, const engine::Object* owner, std::string_view keyPrefix,
                                           std::string_view keyPostfix)
{
    if (val.IsNull()) return Debug::LogError("null value passed into DD", owner), "";
    const auto withEnds = [&](const Value& middle) {
        return engine::BriefText(keyPrefix).append(engine::BriefTextOf(middle)).append(keyPostfix);
    };
    if (!val.IsList()) {
        const engine::BriefText key = withEnds(val);
        const std::string* text = Localization::Find(key);
        // Without an entry the key is shown with its ends: prefix "A_" and value 5 give "A_5".
        return text ? engine::BriefText(*text) : key;
    }
    if (val.Size() < 2) return Debug::LogError("Nested args invalid", owner), "";
    std::vector<Value> arguments;
    // Prefix and postfix belong to the pattern's key alone.
    for (const Value& item : val.Items().subspan(1)) arguments.emplace_back(LocaliseVal(item, owner));
    return engine::BriefText(Localization::Format(withEnds(val[0]), arguments));
}

void DD_SetLabel::OnVariableUpdated(const Value& val)
{
    // Null clears the label here without logging an error.
    Get<engine::Label>()->SetText(val.IsNull() ? engine::BriefText() : LocaliseVal(val, this, m_keyPrefix, m_keyPostfix));
}

const bool DD_SetLabel::g_described =
    engine::Describe<DD_SetLabel>("ZT.DD_SetLabel").Set<&DD_SetLabel::m_keyPrefix>("prefix").Set<&DD_SetLabel::m_keyPostfix>("postfix");

}
