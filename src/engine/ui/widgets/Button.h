#pragma once
// Does something when it is clicked, or submitted with the keys: sends its flow event, makes its bound calls, tells its listeners.
#include "engine/core/BoundCall.h"
#include "engine/core/Event.h"
#include "engine/ui/widgets/Selectable.h"

namespace engine {

class Button : public Selectable, public IPointerClickHandler, public ISubmitHandler {
public:
    Event<> m_onClick;
    const std::string& FlowEvent() const { return m_event; }
    void SetFlowEvent(std::string event) { m_event = std::move(event); }
    void Click();                                                                       // nothing while it is switched off
    static void SetSoundPlayer(std::function<void(const std::string& soundId)> player); // who plays their sounds, for the current world

    void OnPointerClick(PointerEventData& data) override;
    void OnSubmit(EventData& data) override;

private:
    std::string m_event, m_sound = "press";
    std::vector<BoundCall> m_calls;
    static const bool g_described;
};

}
