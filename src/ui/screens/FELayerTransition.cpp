/*
 * Moves a layer in one of three ways: by playing tweeners, by waiting for tweeners that others
 * start, or by sending events to graphs. A start call sets the movement going, and the update
 * calls after it answer true until it is over. The elapsed time is ignored, since the answers come
 * from the tweeners and graphs alone.
 */
#include "ui/screens/FELayerTransition.h"
#include "engine/core/Describe.h"
#include "engine/graph/Graph.h"
#include "ui/tween/UITweener.h"

namespace ZT {

using engine::Ref;
using Tweeners = std::vector<Ref<UITweener>>;

static void Play(const Tweeners& tweeners, bool forward)
{
    for (const Ref<UITweener>& tweener : tweeners)
        if (tweener) tweener->PlayFromStart(forward);
}

static void Disable(const Tweeners& tweeners)
{
    for (const Ref<UITweener>& tweener : tweeners)
        if (tweener) tweener->SetEnabled(false);
}

static bool IsAnyRunning(const Tweeners& tweeners)
{
    return std::ranges::any_of(tweeners, [](const Ref<UITweener>& tweener) { return tweener && tweener->IsRunning(); });
}

// Has a side effect: once nothing in the list runs, the whole list is disabled. An empty list
// counts as finished.
static bool RunsOrIsDisabled(const Tweeners& tweeners)
{
    if (IsAnyRunning(tweeners)) return true;
    Disable(tweeners); // those on inactive objects
    return false;
}

void FETweenTransition::StartTransitionIn()
{
    // The way out may still be playing when the layer is called back in; its tweeners must not
    // work against the new ones.
    Disable(m_outTweens);
    Play(m_inTweens, true);
    Play(m_reversibleTweens, true);
}

void FETweenTransition::StartTransitionOut()
{
    Disable(m_inTweens);
    Play(m_outTweens, true);
    Play(m_reversibleTweens, false);
}

// The second list is looked at only once the first has finished. With in tweens of 0.2 seconds and
// reversible ones of 0.5, the in list is disabled at 0.2 and the answer turns false at 0.5.
bool FETweenTransition::UpdateTransitionIn(float) { return RunsOrIsDisabled(m_inTweens) || RunsOrIsDisabled(m_reversibleTweens); }
bool FETweenTransition::UpdateTransitionOut(float) { return RunsOrIsDisabled(m_outTweens) || RunsOrIsDisabled(m_reversibleTweens); }

// Only looks and never disables, as the tweeners are run by others.
bool FEWaitForTweensTransition::UpdateTransitionIn(float) { return IsAnyRunning(m_tweeners); }

const bool FELayerTransition::g_described = engine::Describe<FELayerTransition>("ZT.FELayerTransition");

const bool FETweenTransition::g_described = engine::Describe<FETweenTransition>("ZT.FETweenTransition")
                                                .Set<&FETweenTransition::m_inTweens>("in")
                                                .Set<&FETweenTransition::m_outTweens>("out")
                                                .Set<&FETweenTransition::m_reversibleTweens>("both");

const bool FEWaitForTweensTransition::g_described =
    engine::Describe<FEWaitForTweensTransition>("ZT.FEWaitForTweensTransition").Set<&FEWaitForTweensTransition::m_tweeners>("tweeners");

}

void FEFsmEventLayerTransition::SendToAll(const std::string& event)
{
    for (const engine::Ref<engine::Graph>& graph : m_fsms)
        if (graph) graph->SendEvent(event);
}

// The first graph that isn't there yet decides. One that still rests at the other end, because it was asked too early, is asked again.
bool FEFsmEventLayerTransition::IsOnItsWay(const std::string& event, const std::string& target, const std::string& opposite)
{
    // Without a target state there is nothing to wait for: the transition is over at its first
    // update.
    if (target.empty()) return false;
    for (const engine::Ref<engine::Graph>& graph : m_fsms) {
        if (!graph || !graph->Owner().IsActive() || graph->ActiveStateName() == target) continue;
        // On the way in, a graph still in OUT gets ON_TRANSITION_IN again with each update until
        // it leaves that state. In a state between the two it is just waited for.
        if (!opposite.empty() && graph->ActiveStateName() == opposite) graph->SendEvent(event);
        return true;
    }
    return false;
}

bool FEFsmEventLayerTransition::UpdateTransitionIn(float) { return IsOnItsWay(m_inEvent, m_inTargetState, m_outTargetState); }
bool FEFsmEventLayerTransition::UpdateTransitionOut(float) { return IsOnItsWay(m_outEvent, m_outTargetState, m_inTargetState); }

const bool FEFsmEventLayerTransition::g_described = engine::Describe<FEFsmEventLayerTransition>("FEFsmEventLayerTransition")
                                                        .Set<&FEFsmEventLayerTransition::m_fsms>("graphs")
                                                        .Set<&FEFsmEventLayerTransition::m_inEvent>("in_event")
                                                        .Set<&FEFsmEventLayerTransition::m_outEvent>("out_event")
                                                        .Set<&FEFsmEventLayerTransition::m_inTargetState>("in_state")
                                                        .Set<&FEFsmEventLayerTransition::m_outTargetState>("out_state");
