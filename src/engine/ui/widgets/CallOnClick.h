#pragma once
// Lets the button on its object call an operation of the screen that it stands on: of the nearest object above that has one of that name.
//
//     <use template="UI/AccentButton" text="TEXT_Ascend"> <CallOnClick operation="OnAscend"/> </use>
#include "engine/core/Component.h"
#include "engine/core/Value.h"
#include <string>

namespace engine {

class CallOnClick : public Component {
public:
    void Awake() override;

private:
    void OnClick();
    std::string m_operation;
    Value m_with;
    static const bool g_described;
};

}
