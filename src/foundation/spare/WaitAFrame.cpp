// Holds a state for one frame.
#include "engine/core/Describe.h"
#include "engine/graph/GraphAction.h"

namespace FsmActions {

class WaitAFrame : public engine::GraphAction {
    void OnUpdate() override { Finish(); }
    static const bool g_described;
};
const bool WaitAFrame::g_described = engine::Describe<WaitAFrame>("FsmActions.WaitAFrame");

}
