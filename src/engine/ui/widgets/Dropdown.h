#pragma once
// Shows the chosen one of several options; a click opens the list of all. A press elsewhere closes it.
#include "engine/core/BoundCall.h"
#include "engine/core/Event.h"
#include "engine/ui/widgets/Selectable.h"

namespace engine {

class Label;

struct DropdownOption {
    std::string m_text;
    bool m_isPlain = false; // else it is a key
    static const bool g_described;
};

class Dropdown : public Selectable, public IPointerClickHandler, public ISubmitHandler, public ICancelHandler {
public:
    Event<int> m_onChanged;
    int Value() const { return m_value; }
    void SetValue(int index);
    const std::vector<DropdownOption>& Options() const { return m_options; }
    void AddOptions(const std::vector<std::string>& texts); // as they stand
    void ClearOptions();
    void Open();
    void Close();
    bool IsOpen() const;

    void OnPointerClick(PointerEventData& data) override;
    void OnSubmit(EventData& data) override;
    void OnCancel(EventData& data) override;
    void Update() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    void ShowValue();
    void LiftOntoScreen(); // the list, where there is no room for it below
    std::vector<DropdownOption> m_options;
    int m_value = 0;
    float m_lift = 0;
    Ref<Label> m_label;
    Ref<SceneObject> m_list; // active while it is open
    Ref<SceneObject> m_item; // in the list, with a toggle: copied for each option
    std::vector<Ref<SceneObject>> m_items;
    std::vector<BoundCall> m_calls;
    static const bool g_described;
};

}
