#pragma once
// What turns one variable of a UIDataDictionary into something that is seen. A listener is a few lines:
//
//     class DD_SetTitle : public ZT::UIDataDictionaryListener {
//         void OnVariableUpdated(const engine::Value& value) override { m_label->SetText(value.ToText()); }
//         ...
//     };
//     <ZT.DD_SetTitle variable="name"/>                   the nearest dictionary on its object or above
//     <ZT.DD_SetTitle variable="name" key="top_bar"/>     that of a GlobalUIDataDictionary, wherever it is
//     <ZT.DD_SetTitle variable="name" dictionary="Card"/> or a given one
// Values also come while its object is inactive, and may come before it wakes.
#include "engine/core/Component.h"
#include "engine/core/Value.h"
#include <string>
#include <vector>

namespace ZT {

class Variables;

class UIDataDictionaryListener : public engine::Component {
public:
    virtual void OnVariableUpdated(const engine::Value& value) = 0;

    // It reads these others when its own value comes, so it gets that again when one of them changes.
    bool ShowsToo(std::string_view variable) const
    {
        return std::ranges::find(m_additionalVariableNames, variable) != m_additionalVariableNames.end();
    }

    std::string m_variableName;
    engine::Ref<Variables> m_dataDictionary;
    std::string m_dataDictionaryKey;

    void Awake() override; // a class with one of its own calls this first
    void OnDestroy() override;

protected:
    std::vector<std::string> m_additionalVariableNames;

private:
    void FindDictionary();
    static const bool g_described;
};

}
