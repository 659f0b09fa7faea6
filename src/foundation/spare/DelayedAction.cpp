// Ends or hides its object some time after each activation. Only content names it.
#include "engine/core/Enum.h"
#include "engine/core/World.h"

class DelayedAction : public engine::Component {
public:
    enum class eAction : int32_t { DESTROY, DEACTIVATE };
    void OnEnable() override
    {
        if (m_action == eAction::DESTROY)
            engine::World::Current().Destroy(Owner(), m_delayTime);
        else
            StartTask(Deactivate());
    }

private:
    engine::Task Deactivate()
    {
        co_await engine::Seconds(m_delayTime);
        Owner().SetActive(false);
    }
    eAction m_action = eAction::DESTROY;
    float m_delayTime = 2; // seconds of game time
    static const bool g_described;
};
ENUM_NAMES(DelayedAction::eAction, DESTROY, DEACTIVATE);

const bool DelayedAction::g_described =
    engine::Describe<DelayedAction>("DelayedAction").Set<&DelayedAction::m_action>("action").Set<&DelayedAction::m_delayTime>("delay");
