/*
 * Brings a layer in and out by coroutines that run on the screen manager. TransitionIn and
 * TransitionOut replace whichever coroutine is running with ComeIn or GoOut, which step the
 * transitions below the object and move m_state on. Messages broadcast at the start and end of
 * each way let the canvas and camera layers switch their component on or off. Both ways need the
 * manager to exist, while Init does nothing without one.
 */
#include "ui/screens/FELayer.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "engine/picture/Camera.h"
#include "engine/ui/canvas/Canvas.h"
#include "engine/ui/canvas/CanvasRaycaster.h"
#include "ui/screens/FELayerTransition.h"
#include "ui/screens/FEScreenManager.h"

namespace ZT {

using engine::Ref;

// Where there is no manager, as in a tool that looks at one screen, everything stays as content has it.
void FELayer::Init()
{
    const Ref<FEScreenManager> manager = FEScreenManager::Instance();
    if (m_initialised || !manager) return;
    Owner().SetActive(true); // what is on it wakes once, so that it is there before the layer is first seen
    m_initialised = true;
    manager->RegisterLayer(*this);
    // A screen already showing may use this layer: then it stays active and just takes its focus;
    // otherwise it is hidden.
    if (manager->IsLayerVisible(this)) return SetFocus(manager->IsLayerActive(this));
    Owner().SetActive(false);
    SetFocus(false);
}

void FELayer::OnDestroy()
{
    if (FEScreenManager::Instance()) FEScreenManager::Instance()->UnregisterLayer(*this);
}

void FELayer::SetFocus(bool activate)
{
    // Sent only on a change, and before the field is updated, so a handler should go by which
    // message came and not by HasFocus().
    if (m_hasFocus != activate) Owner().Broadcast(activate ? "OnFocus" : "OnUnfocus");
    m_hasFocus = activate;
}

bool FELayer::IsTransitioningOut() const { return m_state == eState::TRANSITIONING_OUT && Owner().IsActive(); }
bool FELayer::IsTransitioningAndActive() const { return IsTransitioning() && Owner().IsActive(); }

// The transitions of one way, stepped by real time.
class TransitionSteps {
public:
    explicit TransitionSteps(const engine::SceneObject& layer) : m_transitions(layer.GetAllBelow<FELayerTransition>(true)) {}
    void Start(void (FELayerTransition::*start)())
    {
        for (const Ref<FELayerTransition>& one : m_transitions)
            if (one) (one.Get()->*start)();
    }
    bool Step(bool (FELayerTransition::*update)(float dt)) // whether any still runs
    {
        const double now = engine::World::Current().GetClock().RealTime();
        // Real time since the last step, or since construction for the first. Subtracting as
        // double keeps small steps precise when the clock's value is large.
        const float dt = float(now - std::exchange(m_before, now));
        // Joined below with |= and not ||, so every transition is stepped even when an earlier one
        // still runs.
        bool isRunning = false;
        for (const Ref<FELayerTransition>& one : m_transitions)
            if (one) isRunning |= (one.Get()->*update)(dt);
        return isRunning;
    }

private:
    std::vector<Ref<FELayerTransition>> m_transitions;
    double m_before = engine::World::Current().GetClock().RealTime();
};

void FELayer::Run(engine::Task task)
{
    FEScreenManager& manager = *FEScreenManager::Instance();
    // One coroutine per layer: the old one must stop first, or both would change m_state.
    manager.Stop(m_transitionCoroutine);
    manager.StartTask(m_transitionCoroutine, std::move(task));
}

void FELayer::TransitionIn()
{
    if (m_state == eState::OUT || m_state == eState::TRANSITIONING_OUT) Run(ComeIn());
}

void FELayer::TransitionOut()
{
    if (m_state == eState::IN || m_state == eState::TRANSITIONING_IN) Run(GoOut());
}

engine::Task FELayer::ComeIn()
{
    // Set before the wait, so a second TransitionIn is ignored and a TransitionOut can still call
    // it off while the object may be inactive.
    m_state = eState::TRANSITIONING_IN;
    co_await engine::Until([] { return FEScreenManager::Instance()->MayTransitionIn(); });
    Owner().SetActive(true);
    // Built after the wait, since its clock starts here; otherwise the first step would take in
    // the waiting time.
    TransitionSteps steps(Owner());
    steps.Start(&FELayerTransition::StartTransitionIn);
    Owner().Broadcast("OnTransitionInStarted", this);
    while (steps.Step(&FELayerTransition::UpdateTransitionIn)) co_await engine::NextFrame();
    Owner().Broadcast("OnTransitionInFinished", this);
    m_state = eState::IN;
}

engine::Task FELayer::GoOut()
{
    TransitionSteps steps(Owner());
    // Must read m_state before the next line overwrites it.
    if (m_state == eState::IN) steps.Start(&FELayerTransition::StartTransitionOut); // else what brought it in may still run
    m_state = eState::TRANSITIONING_OUT;
    m_visit.End();
    Owner().Broadcast("OnTransitionOutStarted", this);
    FEScreenManager& manager = *FEScreenManager::Instance();
    // Runs at least once, and until its own transitions are done and the manager lets it go: if
    // they end at frame 10 and MayBeGone() turns true at frame 14, the object stays active until
    // then.
    for (bool isRunning = true; isRunning || !manager.MayBeGone();) { // so that there is always something to see
        isRunning = steps.Step(&FELayerTransition::UpdateTransitionOut);
        if (isRunning) manager.KeepWhatGoesOut();
        co_await engine::NextFrame();
    }
    m_state = eState::OUT;
    Owner().Broadcast("OnTransitionOutFinished", this);
    Owner().SetActive(false);
}

// Canvas

void FECanvasLayer::Init()
{
    // The same check as in the base, made earlier so that a second call doesn't switch off a
    // canvas already showing.
    if (IsInitialised() || !FEScreenManager::Instance()) return;
    // Both are fetched before the base runs, as its focus messages lead to SetCatching.
    m_canvas = Get<engine::Canvas>();
    m_raycaster = Get<engine::CanvasRaycaster>();
    m_canvas->SetEnabled(false);
    FELayer::Init();
}

void FECanvasLayer::SetDepth(int depth) { m_canvas->SetSortingOrder(depth); }

void FECanvasLayer::SetCatching(bool catches)
{
    if (m_raycaster) m_raycaster->SetEnabled(catches);
}

void FECanvasLayer::OnTransitionInStarted()
{
    m_canvas->SetEnabled(true);
    // Focus may have come before the canvas was shown, so it is applied again here.
    SetCatching(HasFocus());
}

void FECanvasLayer::OnTransitionOutFinished()
{
    m_canvas->SetEnabled(false);
    SetCatching(false);
}

// Camera

void FECameraLayer::Awake()
{
    if (!m_camera) m_camera = Get<engine::Camera>();
}

void FECameraLayer::SetDepth(int depth) { m_camera->SetDepth(float(depth)); }
void FECameraLayer::OnTransitionInStarted() { m_camera->SetEnabled(true); }
void FECameraLayer::OnTransitionOutFinished() { m_camera->SetEnabled(false); }

const bool FELayer::g_described = engine::Describe<FELayer>("ZT.FELayer");

// The message names must match those that FELayer broadcasts, or the handlers aren't called.
const bool FECanvasLayer::g_described = engine::Describe<FECanvasLayer>("ZT.FECanvasLayer")
                                            .On<&FECanvasLayer::OnFocus>("OnFocus")
                                            .On<&FECanvasLayer::OnUnfocus>("OnUnfocus")
                                            .On<&FECanvasLayer::OnTransitionInStarted>("OnTransitionInStarted")
                                            .On<&FECanvasLayer::OnTransitionOutFinished>("OnTransitionOutFinished")
                                            .Requires<engine::Canvas>();

const bool FECameraLayer::g_described = engine::Describe<FECameraLayer>("ZT.FECameraLayer")
                                            .Set<&FECameraLayer::m_camera>("camera")
                                            .On<&FECameraLayer::OnTransitionInStarted>("OnTransitionInStarted")
                                            .On<&FECameraLayer::OnTransitionOutFinished>("OnTransitionOutFinished");

}
