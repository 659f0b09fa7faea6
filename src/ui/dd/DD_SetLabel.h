#pragma once
// Shows a value as text: that of its key if there is one, else the value as it stands. A list is a text with places, and what goes into them.
#include "engine/core/BriefText.h"
#include "ui/dd/UIDataDictionaryListener.h"

namespace ZT {

class DD_SetLabel : public UIDataDictionaryListener {
public:
    // The owner is whom an error is about.
    static engine::BriefText LocaliseVal(const engine::Value& val, const engine::Object* owner, std::string_view keyPrefix = {},
                                         std::string_view keyPostfix = {});
    void OnVariableUpdated(const engine::Value& val) override;

private:
    std::string m_keyPrefix, m_keyPostfix;
    static const bool g_described;
};

}
