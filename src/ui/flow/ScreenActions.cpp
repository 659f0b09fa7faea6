// What flow graphs do with screens. Those that name no stack use the screen stack that is named like the graph's flow stack.
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "engine/graph/Graph.h"
#include "engine/graph/GraphAction.h"
#include "server/ServerTransactionController.h"
#include "ui/flow/FEFlowFsm.h"
#include "ui/flow/ScreensAhead.h"
#include "ui/screens/FEScreenManager.h"

namespace ZTGUI::Fsm {

using engine::Describe;
using engine::GraphAction;
using engine::GraphEvent;
using engine::Ref;
using ZT::FEScreen;
using ZT::FEScreenManager;

// Takes the instance without a test, so a screen manager has to exist before an action calls this.
// A graph that may run earlier can wait with WaitForScreenManagerInstance first.
static FEScreenManager& Manager() { return *FEScreenManager::Instance(); }

// <ZTGUI.Fsm.PushScreen screen="HeroCardScreen"/>
class PushScreen : public GraphAction, public ZT::ShowsScreens {
    std::string m_screenName;
    // Only gives the name to the look ahead in ScreensAhead; nothing is pushed here.
    void AddScreensTo(std::vector<std::string>& names) const override { names.push_back(m_screenName); }
    void OnEnter() override
    {
        // The action does not wait for the screen to come in. A state that needs this puts
        // WaitForScreenTransitions after it.
        Finish();
        Manager().PushScreen(m_screenName, GetGraph().Get<ZT::FEFlowFsm>()->StackName());
    }
    static const bool g_described;
};
const bool PushScreen::g_described = Describe<PushScreen>("ZTGUI.Fsm.PushScreen").Set<&PushScreen::m_screenName>("screen");

class RemoveScreen : public GraphAction {
    std::string m_screenName;
    void OnEnter() override
    {
        Finish();
        // The removal is asked for only when the manager reports the screen, so a state can use
        // this action without knowing whether the screen is open.
        if (Manager().IsScreenOnDirtyStack(m_screenName))
            Manager().RemoveScreen(m_screenName, GetGraph().Get<ZT::FEFlowFsm>()->StackName());
    }
    static const bool g_described;
};
const bool RemoveScreen::g_described = Describe<RemoveScreen>("ZTGUI.Fsm.RemoveScreen").Set<&RemoveScreen::m_screenName>("screen");

// The one that the graph stands on.
class RemoveThisScreen : public GraphAction {
    void OnEnter() override
    {
        Finish();
        // Found by going up from the graph's object, so content gives neither a name nor a stack.
        Manager().RemoveScreen(Owner()->GetAbove<FEScreen>());
    }
    static const bool g_described;
};
const bool RemoveThisScreen::g_described = Describe<RemoveThisScreen>("ZTGUI.Fsm.RemoveThisScreen");

// <ZTGUI.Fsm.SetScreenStack screens="HomeScreen $extra"/>, the lowest first
class SetScreenStack : public GraphAction, public ZT::ShowsScreens {
    std::vector<std::string> m_screenStack;
    void AddScreensTo(std::vector<std::string>& names) const override
    {
        // All listed screens are added, the lower ones too, because each of them has to be there
        // when the stack is set.
        names.insert(names.end(), m_screenStack.begin(), m_screenStack.end());
    }
    void OnEnter() override
    {
        Finish();
        Manager().SetScreenStack(m_screenStack, GetGraph().Get<ZT::FEFlowFsm>()->StackName());
    }
    static const bool g_described;
};
const bool SetScreenStack::g_described =
    Describe<SetScreenStack>("ZTGUI.Fsm.SetScreenStack").Set<&SetScreenStack::m_screenStack>("screens");

// Takes the stack from content, so the graph needs no FEFlowFsm beside it. It is no ShowsScreens,
// so ScreensAhead learns nothing of its screens and goes on to the states behind it.
class SetNamedScreenStack : public GraphAction {
    std::string m_stackName;
    std::vector<std::string> m_screenStack;
    void OnEnter() override
    {
        Finish();
        Manager().SetScreenStack(m_screenStack, m_stackName);
    }
    static const bool g_described;
};
const bool SetNamedScreenStack::g_described = Describe<SetNamedScreenStack>("ZTGUI.Fsm.SetNamedScreenStack")
                                                  .Set<&SetNamedScreenStack::m_stackName>("stack")
                                                  .Set<&SetNamedScreenStack::m_screenStack>("screens");

// Branches on whether a screen is open, by sending one of two events.
class CheckIfScreenOnStack : public GraphAction {
    std::string m_screenName;
    GraphEvent m_isTrue, m_isFalse;
    bool m_everyFrame = false;

    void OnEnter() override
    {
        // With every_frame the action stays unfinished, so that Check runs again in each update
        // until the state is left.
        if (!m_everyFrame) Finish();
        Check();
    }
    void OnUpdate() override { Check(); }
    void Check()
    {
        // Without a manager neither event is sent. With every_frame a later update asks again;
        // otherwise the action is finished by then and the state needs another way out.
        if (FEScreenManager::Instance()) SendEvent(Manager().IsScreenOnStack(m_screenName) ? m_isTrue : m_isFalse);
    }
    static const bool g_described;
};
const bool CheckIfScreenOnStack::g_described = Describe<CheckIfScreenOnStack>("ZTGUI.Fsm.CheckIfScreenOnStack")
                                                   .Set<&CheckIfScreenOnStack::m_screenName>("screen")
                                                   .Set<&CheckIfScreenOnStack::m_isTrue>("is_true")
                                                   .Set<&CheckIfScreenOnStack::m_isFalse>("is_false")
                                                   .Set<&CheckIfScreenOnStack::m_everyFrame>("every_frame");

// Loads a screen before it is needed: at once.
class ForceProxyLoad : public GraphAction {
    std::string m_screenName;
    void OnEnter() override
    {
        Finish();
        Manager().ForceLoadScreenProxy(m_screenName);
    }
    static const bool g_described;
};
const bool ForceProxyLoad::g_described = Describe<ForceProxyLoad>("ZTGUI.Fsm.ForceProxyLoad").Set<&ForceProxyLoad::m_screenName>("screen");

// The same in a quiet moment.
class PreloadScreen : public GraphAction {
    std::string m_screenName;
    void OnUpdate() override
    {
        // Loading while screens move could make their transition stutter, so each update puts it
        // off until they rest.
        if (Manager().IsTransitioning()) return;
        Manager().ForceLoadScreenProxy(m_screenName);
        Finish();
    }
    static const bool g_described;
};
const bool PreloadScreen::g_described = Describe<PreloadScreen>("ZTGUI.Fsm.PreloadScreen").Set<&PreloadScreen::m_screenName>("screen");

// Lets a flow begin before the screen manager is there. It belongs in a state before those whose
// actions use Manager().
class WaitForScreenManagerInstance : public GraphAction {
    void OnUpdate() override
    {
        if (FEScreenManager::Instance()) Finish();
    }
    static const bool g_described;
};
const bool WaitForScreenManagerInstance::g_described = Describe<WaitForScreenManagerInstance>("ZTGUI.Fsm.WaitForScreenManagerInstance");

class WaitForScreenTransitions : public GraphAction {
    GraphEvent m_finishEvent;
    // Asks at once on entering, so that no frame is lost when nothing moves.
    void OnEnter() override { OnUpdate(); }
    void OnUpdate() override
    {
        if (Manager().IsTransitioning()) return;
        Finish();
        SendEvent(m_finishEvent);
    }
    static const bool g_described;
};
const bool WaitForScreenTransitions::g_described =
    Describe<WaitForScreenTransitions>("ZTGUI.Fsm.WaitForScreenTransitions").Set<&WaitForScreenTransitions::m_finishEvent>("event");

// Without a server controller nothing counts as busy, so the waits that use this end instead of
// lasting forever.
static bool IsServerBusy()
{
    const Ref<ServerTransactionController> server = ServerTransactionController::Instance();
    return server && server->IsBusy(false);
}

// The transaction has to be under way when the state is entered: an idle server ends the wait at
// once.
class WaitForTransactions : public GraphAction {
    GraphEvent m_finishEvent;
    void OnEnter() override { OnUpdate(); }
    void OnUpdate() override
    {
        if (IsServerBusy()) return;
        Finish();
        SendEvent(m_finishEvent);
    }
    static const bool g_described;
};
const bool WaitForTransactions::g_described =
    Describe<WaitForTransactions>("ZTGUI.Fsm.WaitForTransactions").Set<&WaitForTransactions::m_finishEvent>("event");

// Finished when all is at rest.
class FullscreenWipeAction : public GraphAction {
protected:
    // The waiting half of the wipe actions. Those derived from this start their transition in
    // OnEnter and leave the finish to this update. It asks the manager as a whole, so other
    // screens that still move hold it up as well.
    void OnUpdate() override
    {
        if (!Manager().IsTransitioning()) Finish();
    }
    // By default a stack apart from that of the screens, so that the wipe stays up while
    // SetScreenStackWithFullscreenWipe clears the other.
    std::string m_wipeStack = "wipe", m_wipeName;
    static const bool g_described;
};
const bool FullscreenWipeAction::g_described = Describe<FullscreenWipeAction>("ZTGUI.Fsm.FullscreenWipeAction")
                                                   .Set<&FullscreenWipeAction::m_wipeStack>("stack")
                                                   .Set<&FullscreenWipeAction::m_wipeName>("wipe");

// <ZTGUI.Fsm.PushFullscreenWipe wipe="CityWipe"/>; finished when it covers the screen
class PushFullscreenWipe : public FullscreenWipeAction {
    void OnEnter() override { Manager().PushScreen(m_wipeName, m_wipeStack); }
    static const bool g_described;
};
const bool PushFullscreenWipe::g_described = Describe<PushFullscreenWipe>("ZTGUI.Fsm.PushFullscreenWipe");

// Needs the same wipe and stack names as the push, since it keeps no link to the screen that was
// pushed.
class RemoveFullscreenWipe : public FullscreenWipeAction {
    void OnEnter() override { Manager().RemoveScreen(m_wipeName, m_wipeStack); }
    static const bool g_described;
};
const bool RemoveFullscreenWipe::g_described = Describe<RemoveFullscreenWipe>("ZTGUI.Fsm.RemoveFullscreenWipe");

// Changes the screens of the default stack behind a wipe: it covers the screen, the new screens come, the server answers, the wipe goes.
class SetScreenStackWithFullscreenWipe : public FullscreenWipeAction {
    // Each value names what was begun last and is being waited for, not what comes next.
    enum class eState : int32_t { TRANSITION_IN_WIPE, SET_NEW_STACK, TRANSITION_OUT_WIPE, FINISHED };
    std::vector<std::string> m_screenStack;
    bool m_waitForServerTransations = true;
    eState m_state = eState::FINISHED;

    void OnEnter() override
    {
        // Set anew on each entry, so that the action runs from the beginning when its state is
        // entered again.
        m_state = eState::TRANSITION_IN_WIPE;
        Manager().PushScreen(m_wipeName, m_wipeStack);
    }
    // Takes at most one step per update. With an idle server and two screens, the first update at
    // rest clears the stack and pushes both, the next at rest removes the wipe, and the one after
    // that finishes.
    void OnUpdate() override
    {
        // Each step starts transitions, so the next one has to wait until they are over. Otherwise
        // the stack would be cleared before the wipe covers it.
        if (Manager().IsTransitioning()) return;
        if (m_state == eState::TRANSITION_IN_WIPE) {
            m_state = eState::SET_NEW_STACK;
            Manager().ClearScreenStack();
            // Pushed in the order of the list, so the last one ends on top.
            for (const std::string& screen : m_screenStack) Manager().PushScreen(screen);
        } else if (m_waitForServerTransations && IsServerBusy()) {
            // Stands before both later steps: a busy server keeps the wipe up, and one that gets
            // busy while the wipe goes delays the finish. The first step does not ask, so the new
            // screens can start transactions of their own behind the wipe.
            return;
        } else if (m_state == eState::SET_NEW_STACK) {
            m_state = eState::TRANSITION_OUT_WIPE;
            Manager().RemoveScreen(m_wipeName, m_wipeStack);
        } else {
            m_state = eState::FINISHED;
            Finish();
        }
    }
    static const bool g_described;
};
const bool SetScreenStackWithFullscreenWipe::g_described =
    Describe<SetScreenStackWithFullscreenWipe>("ZTGUI.Fsm.SetScreenStackWithFullscreenWipe")
        .Set<&SetScreenStackWithFullscreenWipe::m_screenStack>("screens")
        .Set<&SetScreenStackWithFullscreenWipe::m_waitForServerTransations>("wait_for_transactions");

// Shows a screen while the other actions of the state run, and long enough to be seen. It stands last in its state.
class ShowScreenDuringState : public GraphAction {
    std::string m_screenName;
    float m_minShowSeconds = 0.5f;
    bool m_exitWhenActionsFinish = true;
    // Entered at 10.0 with the default of 0.5, the screen stays until 10.5, even if the other
    // actions finish at 10.1. Only leaving the state cuts this short.
    double m_minExitTime = 0; // real time
    // True from the push until the removal, so that Hide, which both OnUpdate and OnExit call,
    // removes the screen just once.
    bool m_isShowing = false;

    static double Now() { return engine::World::Current().GetClock().RealTime(); }
    void OnEnter() override
    {
        m_isShowing = false;
        // When the other actions are done already, the screen would only hold up the state, so it
        // is not shown. In first place this test says little, as the actions behind it may not
        // have been entered yet; so it is logged and the screen is shown all the same.
        if (m_exitWhenActionsFinish && !IsAnotherActive()) {
            if (Place() > 0) return Finish();
            LogError("ShowScreenDuringState is the first action and is set to exit when all finished. It needs to be last");
        }
        m_minExitTime = Now() + m_minShowSeconds;
        Manager().PushScreen(m_screenName);
        m_isShowing = true;
    }
    void OnUpdate() override
    {
        // Without exit_when_finished the action does not finish by itself, and the screen goes
        // when the state is left.
        if (Now() < m_minExitTime || !m_exitWhenActionsFinish || IsAnotherActive()) return;
        Hide();
        Finish();
    }
    // An event can leave the state before OnUpdate has hidden the screen, which would then stay
    // open.
    void OnExit() override { Hide(); }
    void Hide()
    {
        // The flag is cleared before the removal, whether or not a manager is left to do it. The
        // manager is tested because a state can also be left when that is gone.
        if (std::exchange(m_isShowing, false) && FEScreenManager::Instance()) Manager().RemoveScreen(m_screenName);
    }
    static const bool g_described;
};
const bool ShowScreenDuringState::g_described = Describe<ShowScreenDuringState>("ZTGUI.Fsm.ShowScreenDuringState")
                                                    .Set<&ShowScreenDuringState::m_screenName>("screen")
                                                    .Set<&ShowScreenDuringState::m_minShowSeconds>("min_seconds")
                                                    .Set<&ShowScreenDuringState::m_exitWhenActionsFinish>("exit_when_finished");

}
