#pragma once
// Lets the button on its object call an operation of the screen that it stands on: of the nearest object above that has one of that name.
//
//     <use template="UI/AccentButton" text="TEXT_Ascend"> <CallOnClick operation="OnAscend"/> </use>
//     <CallOnClick operation="SelectHero" object="Hero"/>    with that object, or the component of it that the operation takes
//     <CallOnClick operation="Show" on="Popup"/>             of that object, or the nearest above it
// On a toggle it does so when a press switches that on.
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
    Ref<SceneObject> m_object, m_target;
    static const bool g_described;
};

}
