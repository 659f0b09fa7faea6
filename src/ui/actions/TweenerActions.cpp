// How graphs play, pose and wait for tweeners.
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "engine/graph/GraphAction.h"
#include "ui/tween/UITweener.h"

namespace ZTGUI::Fsm {

using engine::Describe;
using engine::GraphAction;
using engine::GraphEvent;
using engine::Ref;
using engine::SceneObject;
using ZT::UITweener;
using Tweeners = std::vector<Ref<UITweener>>;

// A null root gives an empty list, which callers take as nothing to do: the waiting actions end on
// an update and Pose changes nothing.
static Tweeners TweenersOn(const Ref<SceneObject>& root, bool includeChildren)
{
    if (!root) return {};
    return includeChildren ? root->GetAllBelow<UITweener>(true) : root->GetAll<UITweener>();
}

// Plays tweeners, at once or after some real time, and sends its event when they have ended.
class PlayTweenersAction : public GraphAction {
protected:
    // Asked by Play when playing starts, not on entry, so a delayed action finds the tweeners that
    // are there after its delay.
    virtual Tweeners FindTweeners() const = 0;
    // Decides what holds the event back; the subclasses ask different questions of the tweener.
    virtual bool IsPlaying(const UITweener& tweener) const = 0;

    void OnEnter() override
    {
        // A moment on the real-time clock: entered at 10 with a delay of 2, it plays on the first
        // update at 12 or later.
        m_startTime = Now() + m_delay;
        // Cleared on each entry; otherwise a second run would skip its delay and test the tweeners
        // of the first.
        m_hasStarted = false;
        // Without a delay the tweeners start during entry and don't wait for an update. A negative
        // delay counts as none.
        if (m_delay <= 0) Play();
    }
    void OnUpdate() override
    {
        if (!m_hasStarted) {
            if (Now() >= m_startTime) Play();
            // Returns even if Play ran just now, so fresh tweeners are first tested for their end
            // on the next update.
            return;
        }
        // One playing tweener is enough to go on waiting. Null entries count as ended, and an
        // empty list ends the action at once.
        if (std::ranges::any_of(m_playing, [this](const Ref<UITweener>& tweener) { return tweener && IsPlaying(*tweener); })) return;
        // Finishes before it sends the event, as the event may lead the graph on to another state.
        Finish();
        SendEvent(m_onFinish);
    }
    void Play()
    {
        m_hasStarted = true;
        m_playing = FindTweeners();
        for (const Ref<UITweener>& tweener : m_playing)
            if (tweener) m_resetBeforePlaying ? tweener->PlayFromStart(m_forward) : tweener->Play(m_forward);
    }
    static double Now() { return engine::World::Current().GetClock().RealTime(); }

    // With m_resetBeforePlaying, Play uses PlayFromStart, else the tweener's plain Play; m_forward
    // gives the direction to both.
    bool m_resetBeforePlaying = true, m_forward = true, m_hasStarted = false;
    // Seconds. Only the two delayed subclasses describe it as an attribute; in the others it stays
    // 0 and Play runs on entry.
    float m_delay = 0;
    // A double like Now(): the steps of a float grow coarser the longer the clock has run.
    double m_startTime = 0;
    GraphEvent m_onFinish;
    Tweeners m_playing;
    static const bool g_described;
};
const bool PlayTweenersAction::g_described = Describe<PlayTweenersAction>("ZTGUI.Fsm.PlayTweenersAction")
                                                 .Set<&PlayTweenersAction::m_resetBeforePlaying>("reset")
                                                 .Set<&PlayTweenersAction::m_forward>("forward")
                                                 .Set<&PlayTweenersAction::m_onFinish>("event");

// <ZTGUI.Fsm.StartUiTweener tweener="Face/Glow"/>
class StartUiTweener : public PlayTweenersAction {
    Ref<UITweener> m_tweener;
    // The list has one entry even when no tweener is set; Play and OnUpdate skip the null, so the
    // event is still sent.
    Tweeners FindTweeners() const override { return {m_tweener}; }
    bool IsPlaying(const UITweener& tweener) const override { return tweener.IsEnabled(); }
    static const bool g_described;
};
const bool StartUiTweener::g_described = Describe<StartUiTweener>("ZTGUI.Fsm.StartUiTweener").Set<&StartUiTweener::m_tweener>("tweener");

// Adds nothing but the attribute; the waiting itself is done by PlayTweenersAction.
class StartUiTweenerDelayed : public StartUiTweener {
    static const bool g_described;
};
const bool StartUiTweenerDelayed::g_described =
    Describe<StartUiTweenerDelayed>("ZTGUI.Fsm.StartUiTweenerDelayed").Set<&StartUiTweenerDelayed::m_delay>("delay");

// <ZTGUI.Fsm.StartAllUiTweeners root="Rewards"/>
class StartAllUiTweeners : public PlayTweenersAction {
    // Starts as Owner(), so a graph that gives no root works on its own object.
    Ref<SceneObject> m_root = Owner();
    bool m_includeChildren = true;
    Tweeners FindTweeners() const override { return TweenersOn(m_root, m_includeChildren); }
    // Asks IsRunning where StartUiTweener and WaitForUiTweeners ask IsEnabled, so the same
    // tweeners may hold back one action and not another.
    bool IsPlaying(const UITweener& tweener) const override { return tweener.IsRunning(); }
    static const bool g_described;
};
const bool StartAllUiTweeners::g_described = Describe<StartAllUiTweeners>("ZTGUI.Fsm.StartAllUiTweeners")
                                                 .Set<&StartAllUiTweeners::m_root>("root")
                                                 .Set<&StartAllUiTweeners::m_includeChildren>("children");

class StartAllUiTweenersDelayed : public StartAllUiTweeners {
    static const bool g_described;
};
const bool StartAllUiTweenersDelayed::g_described =
    Describe<StartAllUiTweenersDelayed>("ZTGUI.Fsm.StartAllUiTweenersDelayed").Set<&StartAllUiTweenersDelayed::m_delay>("delay");

// Also for those on inactive objects, which still have their way before them.
class WaitForUiTweeners : public GraphAction {
    Ref<SceneObject> m_root = Owner();
    bool m_includeChildren = true;
    GraphEvent m_onFinish;
    Tweeners m_tweeners;

    // Starts nothing itself. The list is taken once, so tweeners that are added below the root
    // later aren't waited for.
    void OnEnter() override { m_tweeners = TweenersOn(m_root, m_includeChildren); }
    void OnUpdate() override
    {
        // If none is enabled the event goes out on the first update, not during entry.
        if (std::ranges::any_of(m_tweeners, [](const Ref<UITweener>& tweener) { return tweener && tweener->IsEnabled(); })) return;
        Finish();
        SendEvent(m_onFinish);
    }
    static const bool g_described;
};
const bool WaitForUiTweeners::g_described = Describe<WaitForUiTweeners>("ZTGUI.Fsm.WaitForUiTweeners")
                                                .Set<&WaitForUiTweeners::m_root>("root")
                                                .Set<&WaitForUiTweeners::m_includeChildren>("children")
                                                .Set<&WaitForUiTweeners::m_onFinish>("event");

static void Pose(const Tweeners& tweeners, float t, bool isNormalised)
{
    for (const Ref<UITweener>& tweener : tweeners) {
        // SampleUiTweener passes its reference unchecked, so one that isn't set is skipped here.
        if (!tweener) continue;
        tweener->SampleAt(t, isNormalised);
        // Switched off after the sample, so that the tweener doesn't run on from the pose. Actions
        // that wait by IsEnabled then take it as ended.
        tweener->SetEnabled(false);
    }
}

class SampleUiTweener : public GraphAction {
    Ref<UITweener> m_tweener;
    // For a tweener of 2 seconds, 0.5 means a quarter of its time in seconds, but half of it when
    // normalised.
    float m_t = 0;               // seconds,
    bool m_isNormalised = false; // or from 0 to 1
    void OnEnter() override
    {
        Pose({m_tweener}, m_t, m_isNormalised);
        Finish();
    }
    static const bool g_described;
};
const bool SampleUiTweener::g_described = Describe<SampleUiTweener>("ZTGUI.Fsm.SampleUiTweener")
                                              .Set<&SampleUiTweener::m_tweener>("tweener")
                                              .Set<&SampleUiTweener::m_t>("at")
                                              .Set<&SampleUiTweener::m_isNormalised>("normalised");

class SampleAllUiTweeners : public GraphAction {
    Ref<SceneObject> m_root = Owner();
    bool m_includeChildren = true, m_isNormalised = false;
    float m_t = 0;
    void OnEnter() override
    {
        // The tweeners are gathered and posed within this one call, so the action can finish right
        // away.
        Pose(TweenersOn(m_root, m_includeChildren), m_t, m_isNormalised);
        Finish();
    }
    static const bool g_described;
};
const bool SampleAllUiTweeners::g_described = Describe<SampleAllUiTweeners>("ZTGUI.Fsm.SampleAllUiTweeners")
                                                  .Set<&SampleAllUiTweeners::m_root>("root")
                                                  .Set<&SampleAllUiTweeners::m_includeChildren>("children")
                                                  .Set<&SampleAllUiTweeners::m_t>("at")
                                                  .Set<&SampleAllUiTweeners::m_isNormalised>("normalised");

}
