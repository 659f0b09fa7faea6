// What the graph of a stage does with the road.
#include "battleview/road/RoadController.h"
#include "engine/core/Describe.h"
#include "engine/graph/GraphAction.h"

namespace Match3 {

// <Match3.TransitionRoadSpeed speed="65" duration="2"/>
class TransitionRoadSpeed : public engine::GraphAction {
    float m_speed = 0, m_duration = 0;
    bool m_waitToFinishAction = true;
    engine::Ref<RoadController> m_road;
    engine::TaskHandle m_change;

    void OnEnter() override
    {
        m_road = RoadController::Instance();
        if (m_road) m_change = m_road->TransitionSpeed(m_speed, m_duration);
        if (m_waitToFinishAction && m_change)
            StartTask(FinishWithChange());
        else
            Finish();
    }
    void OnExit() override
    {
        if (m_waitToFinishAction && m_road) m_road->Stop(m_change);
    }
    engine::Task FinishWithChange()
    {
        co_await m_change;
        Finish();
    }
    static const bool g_described;
};
const bool TransitionRoadSpeed::g_described = engine::Describe<TransitionRoadSpeed>("Match3.TransitionRoadSpeed")
                                                  .Set<&TransitionRoadSpeed::m_speed>("speed")
                                                  .Set<&TransitionRoadSpeed::m_duration>("duration")
                                                  .Set<&TransitionRoadSpeed::m_waitToFinishAction>("wait");

}
