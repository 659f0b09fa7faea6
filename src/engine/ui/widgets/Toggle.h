#pragma once
// On or off; each click changes it. Of those below a ToggleGroup at most one is on.
#include "engine/core/BoundCall.h"
#include "engine/core/Event.h"
#include "engine/ui/widgets/Selectable.h"

namespace engine {

class ToggleGroup;

class Toggle : public Selectable, public IPointerClickHandler, public ISubmitHandler {
public:
    Event<bool> m_onChanged;
    Event<> m_onChosen; // a press has switched it on
    bool IsOn() const { return m_isOn; }
    void SetOn(bool isOn);
    void SetOnSilently(bool isOn);
    ToggleGroup* Group() const; // the nearest one above, if any

    void OnPointerClick(PointerEventData& data) override;
    void OnSubmit(EventData& data) override;
    void OnEnable() override;

private:
    void Press(); // what is chosen among others stays so
    void Show();
    bool m_isOn = false;
    Ref<SceneObject> m_onObject, m_offObject; // shown while it is on, and while it is off
    std::vector<BoundCall> m_calls;
    static const bool g_described;
};

class ToggleGroup : public Component {
public:
    bool AllowsAllOff() const { return m_allowsAllOff; }
    void SetAllowsAllOff(bool allows) { m_allowsAllOff = allows; }
    Scratch<Ref<Toggle>> Members() const; // inactive ones too
    Toggle* Active() const;               // the one that is on, if any

private:
    bool m_allowsAllOff = false;
    static const bool g_described;
};

}
