/*
 * Keeps named stacks of screens and turns changes to them into movements of screens and layers. An
 * edit touches only m_stacks and sets a dirty flag; the next Update joins the stacks, compares
 * them with m_screenStack, which holds what was shown so far, and tells screens and layers what
 * changed. Messages run foreign code that may end screens or edit stacks, so the steps work on
 * copies and test their refs again. Update also reports finished transitions, passes on the back
 * key and gives input back when all is quiet.
 */
#include "ui/screens/FEScreenManager.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "engine/input/Input.h"
#include "engine/ui/canvas/Canvas.h"
#include "engine/ui/pointer/EventSystem.h"
#include "foundation/Assert.h"
#include "foundation/Debug.h"
#include "ui/flow/FEFlowController.h"
#include "ui/input/FEInputModule.h"
#include "ui/screens/FEScreenProxy.h"

namespace ZT {

using engine::Ref;

static const engine::WorldLocal<Ref<FEScreenManager>> g_instance;

// Null is never contained, so the result of a failed lookup can be passed straight in. The
// type_identity_t keeps the second argument out of deduction, which lets a Ref convert to a plain
// pointer here.
template <class T> static bool Contains(const std::vector<Ref<T>>& list, const std::type_identity_t<T>* one)
{
    return one && std::ranges::find(list, one, &Ref<T>::Get) != list.end();
}

template <class T> static Ref<T> FindByName(const std::map<std::string, Ref<T>, std::less<>>& lookup, std::string_view name)
{
    const auto found = lookup.find(name);
    return found == lookup.end() ? Ref<T>() : found->second;
}

// Only its own entry: another one may have taken over the name.
template <class T> static void Forget(std::map<std::string, Ref<T>, std::less<>>& lookup, const T& one)
{
    const auto found = lookup.find(one.Name());
    if (found != lookup.end() && found->second == &one) lookup.erase(found);
}

Ref<FEScreenManager> FEScreenManager::Instance() { return *g_instance; }

// The ZT:: is needed: without it the method would call itself without end.
void FEScreenManager::SendFlowEvent(std::string_view event) { ZT::SendFlowEvent(event); }

void FEScreenManager::Awake()
{
    engine::World::Current().KeepThroughLoads(Owner());
    *g_instance = this;
    Provide(this);
    // Makes the screens below known by name at once. When they register again in their own Start,
    // RegisterScreen ignores it.
    for (const Ref<FEScreen>& screen : Owner().GetAllBelow<FEScreen>(true)) RegisterScreen(*screen);
    m_eventSystem = Get<engine::EventSystem>();
    // Compares for the exact type, so a module derived from PointerInputModule raises no error.
    for (const Ref<engine::InputModule>& module : Owner().GetAll<engine::InputModule>())
        if (&module->GetType() == &engine::Type::Of<engine::PointerInputModule>())
            Debug::LogError("The screen manager should use FEInputModule instead of the usual input module", this);
}

// Screens and layers

void FEScreenManager::RegisterScreen(FEScreen& screen)
{
    if (Contains(m_screens, &screen)) return;
    engine::Transform& place = screen.GetTransform();
    if (place.LocalPosition() != engine::Vector3()) place.SetLocalPosition({});
    m_screens.push_back(&screen);
    // With two screens of one name the later one wins the lookup, while both stay in m_screens.
    m_screenLookup[screen.Name()] = &screen;
}

void FEScreenManager::UnregisterScreen(FEScreen& screen)
{
    // Taken out of the wanted stacks as well as out of what is shown and what moves, so that no
    // list keeps the screen.
    Forget(m_screenLookup, screen);
    for (Stack& stack : m_stacks) std::erase(stack.m_screenStack, &screen);
    for (Screens* list : {&m_screens, &m_screenStack, &m_screensTransitioningIn, &m_screensTransitioningOut}) std::erase(*list, &screen);
}

void FEScreenManager::RegisterLayer(FELayer& layer)
{
    if (Contains(m_layers, &layer)) return;
    m_layers.push_back(&layer);
    m_layerLookup[layer.Name()] = &layer;
}

void FEScreenManager::UnregisterLayer(FELayer& layer)
{
    Forget(m_layerLookup, layer);
    for (Layers* list : {&m_layers, &m_visibleLayers, &m_allVisibleLayers, &m_activeLayers}) std::erase(*list, &layer);
}

Ref<FEScreen> FEScreenManager::FindScreen(std::string_view screenName, bool errorOnFailure)
{
    const Ref<FEScreen> screen = FindByName(m_screenLookup, screenName);
    if (!screen) {
        if (errorOnFailure) Debug::LogErrorCat("Screen not found. screen=", screenName);
        return {};
    }
    // Dependencies are loaded before the screen itself. With a proxy the caller gets what the
    // proxy's load returns, not the screen that the lookup held.
    if (const Ref<FEScreenProxyDependency> others = screen->Get<FEScreenProxyDependency>()) others->LoadDependencies();
    if (const Ref<FEScreenProxy> proxy = screen->Get<FEScreenProxy>()) return proxy->ForceScreenLoad();
    return screen;
}

void FEScreenManager::PrepareScreen(std::string_view screenName) const
{
    // Goes to the lookup directly, since FindScreen would load the screen. An unknown name is
    // passed over in silence.
    const FEScreen* screen = FindByName(m_screenLookup, screenName);
    if (const Ref<FEScreenProxy> proxy = screen ? screen->Get<FEScreenProxy>() : nullptr) proxy->ReadTemplate();
}

Ref<FELayer> FEScreenManager::FindLayer(std::string_view layerName, bool errorOnFailure) const
{
    const Ref<FELayer> layer = FindByName(m_layerLookup, layerName);
    if (!layer && errorOnFailure) Debug::LogErrorCat("Layer not found. layer=", layerName);
    return layer;
}

// Stacks

const FEScreenManager::Stack* FEScreenManager::FindStack(std::string_view stackName) const
{
    // Stacks are not made on demand: an unknown name logs an error and gives null, and the callers
    // then change nothing.
    const std::string_view name = stackName.empty() ? m_defaultStack : stackName;
    const auto found = std::ranges::find(m_stacks, name, &Stack::m_id);
    if (found != m_stacks.end()) return &*found;
    Debug::LogErrorCat("Unable to find stack ", name);
    return nullptr;
}

void FEScreenManager::NoteEdit()
{
    // Each edit of a stack ends here. An edit from a handler while UpdateLayers runs is noted
    // apart, because that method sets m_dirty anew at its end and would otherwise lose it. Input
    // stays off until Update finds that nothing moves.
    m_dirty = true;
    m_editedInUpdate = m_updatingStack;
    if (m_eventSystem) m_eventSystem->SetEnabled(false);
}

void FEScreenManager::PushScreen(std::string_view screenName, std::string_view stackName)
{
    Assert::Test(!m_updatingStack, "Cant add screen during while the stack is in the middle of updating");
    const Ref<FEScreen> screen = FindScreen(screenName);
    // If the screen is missing, the stack isn't looked up, so one mistake logs one error. A wrong
    // stack name is found only after the screen was loaded.
    Stack* stack = screen ? FindStack(stackName) : nullptr;
    if (!stack) return;
    // All stacks are searched before anything changes. A screen that is on one stack and is pushed
    // on another logs an error and stays where it was.
    for (const Stack& other : m_stacks) {
        if (!Contains(other.m_screenStack, screen)) continue;
        if (&other == stack) return Debug::LogErrorFormat("Screen {} added to stack twice", screenName);
        return Debug::LogErrorFormat("Screen {} already on other stack {}", screenName, other.m_id);
    }
    stack->m_screenStack.push_back(screen);
    // RemoveScreen by pointer finds the stack again through this name, and OrderLayers hands it on
    // to the layers.
    screen->SetStackName(stack->m_id);
    NoteEdit();
}

void FEScreenManager::RemoveScreen(std::string_view screenName, std::string_view stackName)
{
    Assert::Test(!m_updatingStack, "Cant remove screen while the stack is in the middle of updating");
    Stack* stack = FindStack(stackName);
    if (!stack) return;
    const auto screen = std::ranges::find(stack->m_screenStack, screenName, [](const Ref<FEScreen>& one) { return one->Name(); });
    if (screen == stack->m_screenStack.end()) return Debug::LogErrorCat("Couldn't find screen to remove ", screenName);
    stack->m_screenStack.erase(screen);
    NoteEdit();
}

void FEScreenManager::RemoveScreen(const FEScreen* screen)
{
    // A screen that is on no stack any more is passed over quietly; the call by name would log an
    // error.
    if (IsScreenOnDirtyStack(screen)) RemoveScreen(screen->Name(), screen->StackName());
}

void FEScreenManager::ClearScreenStack(std::string_view stackName)
{
    Assert::Test(!m_updatingStack, "Cant clear stack while the stack is in the middle of updating");
    Stack* stack = FindStack(stackName);
    if (!stack) return;
    stack->m_screenStack.clear();
    NoteEdit();
}

void FEScreenManager::SetScreenStack(const std::vector<std::string>& screenList, std::string_view stackName)
{
    const Stack* stack = FindStack(stackName);
    if (!stack) return;
    // The same screens in the same order are no edit, so input isn't switched off for nothing.
    if (std::ranges::equal(stack->m_screenStack, screenList, {}, [](const Ref<FEScreen>& screen) { return screen->Name(); })) return;
    for (const std::string& screen : screenList) // a wrong name leaves what is seen, not an empty stack
        if (!m_screenLookup.contains(screen))
            return Debug::LogErrorFormat("Screen not found. screen={}, stack {} stays", screen, stack->m_id);
    // Clearing and pushing happen before the next Update, which sees only the result. Going from
    // A, B to A, C sends B out and brings C in, while A stays without a transition.
    ClearScreenStack(stack->m_id);
    for (const std::string& screen : screenList) PushScreen(screen, stack->m_id);
}

const FEScreenManager::Screens* FEScreenManager::GetScreenStack(std::string_view stackName) const
{
    const Stack* stack = FindStack(stackName);
    return stack ? &stack->m_screenStack : nullptr;
}

// Questions

Ref<FEScreen> FEScreenManager::GetScreenBelow(const FEScreen* screen) const
{
    const auto found = std::ranges::find(m_screenStack, screen, &Ref<FEScreen>::Get);
    // With A, B, C shown, C gives B and A gives none. The test for begin comes first because
    // nothing lies before it; an empty stack ends there too.
    return found == m_screenStack.begin() || found == m_screenStack.end() ? Ref<FEScreen>() : *(found - 1);
}

bool FEScreenManager::IsAtScreen(std::string_view screenName) const
{
    // The questions by name use the lookup and not FindScreen, so that asking never loads a
    // screen.
    const FEScreen* screen = FindByName(m_screenLookup, screenName);
    return screen && screen == GetCurrentScreen();
}

bool FEScreenManager::IsScreenOnStack(std::string_view screenName, bool includeDirty) const
{
    return IsScreenOnStack(FindByName(m_screenLookup, screenName), includeDirty);
}

bool FEScreenManager::IsScreenOnStack(const FEScreen* screen, bool includeDirty) const
{
    // Without includeDirty the answer is about what is shown: a screen just pushed doesn't count
    // yet, and one just removed still does.
    return Contains(m_screenStack, screen) || (includeDirty && IsScreenOnDirtyStack(screen));
}

bool FEScreenManager::IsScreenOnDirtyStack(std::string_view screenName) const
{
    return IsScreenOnDirtyStack(FindByName(m_screenLookup, screenName));
}

bool FEScreenManager::IsScreenOnDirtyStack(const FEScreen* screen) const
{
    return std::ranges::any_of(m_stacks, [&](const Stack& stack) { return Contains(stack.m_screenStack, screen); });
}

bool FEScreenManager::IsTransitioning() const
{
    // The dirty flag counts too, as between an edit and the next Update no layer has begun to move
    // yet.
    return m_dirty || std::ranges::any_of(m_layers, [](const Ref<FELayer>& layer) { return layer->IsTransitioning(); });
}

bool FEScreenManager::IsTransitioning(std::string_view screenName) const
{
    const FEScreen* screen = FindByName(m_screenLookup, screenName);
    return Contains(m_screensTransitioningIn, screen) || Contains(m_screensTransitioningOut, screen);
}

bool FEScreenManager::IsTransitioningOut() const
{
    return std::ranges::any_of(m_layers, [](const Ref<FELayer>& layer) { return layer->IsTransitioningOut(); });
}

bool FEScreenManager::MayTransitionIn()
{
    const uint64_t frame = engine::World::Current().Frame();
    // The frame of a yes is remembered, so whoever asks later in that frame gets a yes as well,
    // even if something has begun to go out since. In the next frame the conditions are tested
    // afresh.
    if (frame >= m_minFrameForTransitionIn && !IsTransitioningOut()) m_frameOfTransitionIn = frame;
    return frame == m_frameOfTransitionIn;
}

bool FEScreenManager::MayBeGone() const
{
    return engine::World::Current().Frame() >= std::max(MinFrameForTransitionIn(), m_minFrameToBeGone);
}

void FEScreenManager::KeepWhatGoesOut()
{
    constexpr int FRAMES_TO_END = 2; // in the next one it may find that it has finished, and is gone in the one after
    // Each call moves the limit on. If the last layer to move calls in frame 100, MayBeGone says
    // yes from 102 on, unless the minimum frame for coming in is later still.
    m_minFrameToBeGone = engine::World::Current().Frame() + FRAMES_TO_END;
}

bool FEScreenManager::IsLayerVisible(const FELayer* layer) const { return Contains(m_visibleLayers, layer); }
bool FEScreenManager::IsLayerVisible(std::string_view layerName) const { return IsLayerVisible(FindByName(m_layerLookup, layerName)); }
bool FEScreenManager::IsLayerActive(const FELayer* layer) const { return Contains(m_activeLayers, layer); }
bool FEScreenManager::IsLayerActive(std::string_view layerName) const { return IsLayerActive(FindByName(m_layerLookup, layerName)); }

void FEScreenManager::AllowInputDuringTransition()
{
    // Holds only until the next edit, which switches input off again.
    if (m_eventSystem) m_eventSystem->SetEnabled(true);
}

Ref<engine::SceneObject> FEScreenManager::currentSelectedSceneObject() const
{
    return m_eventSystem ? m_eventSystem->Selected() : Ref<engine::SceneObject>();
}

void FEScreenManager::CloseNote(engine::Component& note)
{
    // Without a canvas above it or an event system, the note is just switched off.
    const Ref<engine::Canvas> canvas = note.GetAbove<engine::Canvas>();
    if (m_eventSystem && canvas) m_eventSystem->TakePresses(*canvas);
    note.Owner().SetActive(false);
}

// Frames

void FEScreenManager::Update()
{
    // The change comes first, so that screens it puts on the transition lists are looked at in the
    // same frame.
    if (m_dirty) UpdateLayers();
    FinishTransitions(m_screensTransitioningIn, true);
    FinishTransitions(m_screensTransitioningOut, false);
    const bool isBackKeyDown = engine::Input::Instance().IsDown(engine::eKey::Escape);
    if (GetCurrentScreen() && !IsTransitioning()) {
        GetCurrentScreen()->UpdateCurrent();
        CheckBackKey();
    }
    // Stored after the check, so CheckBackKey still sees the state of the frame before. It is
    // stored during transitions too: a key pressed while layers move and held until they rest
    // doesn't count as a press.
    m_wasBackKeyDown = isBackKeyDown;
    // Comes last: if a handler above has just pushed a screen, the stacks are dirty and input
    // stays off.
    if (m_eventSystem && !m_eventSystem->IsEnabled() && !IsTransitioning()) m_eventSystem->SetEnabled(true);
}

// A key that is held down counts once.
void FEScreenManager::CheckBackKey()
{
    // Asked again, because the handlers of OnUpdateCurrent have just run and may have ended the
    // screen.
    const Ref<FEScreen> screen = GetCurrentScreen();
    if (screen && !m_wasBackKeyDown && engine::Input::Instance().WentDown(engine::eKey::Escape)) screen->BackButtonPressed();
}

bool FEScreenManager::AreLayersMoving(const FEScreen& screen) const
{
    return std::ranges::any_of(screen.ActiveLayers(), [this](const std::string& name) {
        const FELayer* layer = FindLayer(name);
        return layer && layer->IsTransitioning();
    });
}

void FEScreenManager::FinishTransitions(Screens& screens, bool isComingIn)
{
    // Walks a copy, since finished screens are erased from the list and handlers may change it.
    // The screen that was added last is told first.
    for (const Ref<FEScreen>& screen : Screens(screens.rbegin(), screens.rend())) {
        if (!screen || AreLayersMoving(*screen)) continue;
        // A screen removed before it had come in is on both lists. As it is no longer on the shown
        // stack, it gets only the message for having gone out, and its entry for coming in is
        // dropped without one.
        if (IsScreenOnStack(screen) == isComingIn) isComingIn ? screen->TransitionInFinished() : screen->TransitionOutFinished();
        std::erase(screens, screen);
    }
}

// The change of the stacks

void FEScreenManager::UpdateLayers()
{
    // NoteEdit reads this flag to tell a handler's edit from one made between frames.
    m_updatingStack = true;
    m_editedInUpdate = false;
    const Screens screens = JoinStacks();
    const Layers needed = OrderLayers(screens);
    // Must run before MoveLayers: it needs m_visibleLayers as it was before the change to see
    // where the leaving layers lay.
    PlaceLayers(needed);
    MoveLayers(needed);
    // Picks from m_visibleLayers, so MoveLayers must have brought that up to date.
    ChooseActiveLayers(screens);
    MoveScreens(screens);
    for (const Ref<FELayer>& layer : Layers(m_visibleLayers))
        if (layer) layer->SetFocus(IsLayerActive(layer));
    // Replaced only now, because MoveScreens compares the new screens with the old stack.
    m_screenStack = screens;
    std::erase(m_screenStack, nullptr); // what a handler ended
    m_updatingStack = false;
    m_dirty = m_editedInUpdate; // a handler's own edit is still to be shown
}

FEScreenManager::Screens FEScreenManager::JoinStacks() const
{
    Screens screens;
    // Stacks A, B and C, D join to A, B, C, D, and D becomes the current screen. The result is a
    // copy, so edits by handlers don't disturb the steps that use it.
    for (const Stack& stack : m_stacks) screens.insert(screens.end(), stack.m_screenStack.begin(), stack.m_screenStack.end());
    return screens;
}

// Each layer where the topmost screen that uses it has it.
FEScreenManager::Layers FEScreenManager::OrderLayers(const Screens& screens) const
{
    Layers layers;
    for (const Ref<FEScreen>& screen : screens)
        for (const std::string& name : screen->ActiveLayers()) {
            const Ref<FELayer> layer = FindLayer(name);
            if (!layer) continue;
            // A layer met again moves to the end. If the lower screen names Top and Main and the
            // upper one Top, the order goes from Top, Main to Main, Top, and the layer keeps the
            // stack name of the upper screen.
            std::erase(layers, layer);
            layers.push_back(layer);
            layer->SetStackName(screen->StackName());
        }
    return layers;
}

// Those that go out keep their place: above the nearest layer below them that is still there.
void FEScreenManager::PlaceLayers(const Layers& needed)
{
    m_allVisibleLayers = needed;
    // With A, B, C visible and A, D needed, B is put above A, and C finds B already in place and
    // goes above it: A, B, C, D. A leaving layer with none of its lower neighbours left goes to
    // the bottom.
    for (size_t i = 0; i < m_visibleLayers.size(); ++i) {
        if (Contains(needed, m_visibleLayers[i])) continue;
        auto place = m_allVisibleLayers.begin();
        for (size_t below = i; below-- > 0;) {
            const auto found = std::ranges::find(m_allVisibleLayers, m_visibleLayers[below]);
            if (found == m_allVisibleLayers.end()) continue;
            place = found + 1;
            break;
        }
        m_allVisibleLayers.insert(place, m_visibleLayers[i]);
    }
    for (size_t depth = 0; depth < m_allVisibleLayers.size(); ++depth) m_allVisibleLayers[depth]->SetDepth(int(depth));
}

void FEScreenManager::MoveLayers(const Layers& needed)
{
    // A copy, since both lists shrink in the loop. Layers leave from the top down, and all of them
    // are told before the first new one comes in.
    const Layers before = m_visibleLayers;
    for (size_t i = before.size(); i-- > 0;) {
        if (!before[i] || Contains(needed, before[i])) continue;
        before[i]->TransitionOut();
        std::erase(m_activeLayers, before[i]);
        std::erase(m_visibleLayers, before[i]);
    }
    for (const Ref<FELayer>& layer : needed) {
        if (!layer || IsLayerVisible(layer)) continue;
        layer->TransitionIn();
        m_visibleLayers.push_back(layer);
    }
    // The loop above appended new layers at the end; this puts all into the order of the screens.
    // Layers that a handler ended have become null and are dropped.
    m_visibleLayers = needed;
    std::erase(m_visibleLayers, nullptr);
}

void FEScreenManager::ChooseActiveLayers(const Screens& screens)
{
    m_activeLayers.clear();
    // Goes down from the top until a screen doesn't share its focus. If Toast lies on Home and
    // shares, the layers of both become active, else only those of Toast. A layer used by both is
    // entered once.
    for (size_t i = screens.size(); i-- > 0;) {
        if (!screens[i]) continue;
        for (const Ref<FELayer>& layer : m_visibleLayers)
            if (screens[i]->IsLayerRequired(layer->Name()) && !IsLayerActive(layer)) m_activeLayers.push_back(layer);
        if (!screens[i]->SharesFocus()) break;
    }
}

void FEScreenManager::MoveScreens(const Screens& screens)
{
    // A copy, because a screen that ends in a handler is erased from m_screenStack.
    const Screens before = m_screenStack;
    bool hasFocus = true;
    for (size_t i = screens.size(); i-- > 0;) {
        if (!screens[i]) continue;
        screens[i]->SetFocus(hasFocus);
        // The screen is tested again, as the focus message may have ended it; those below then get
        // no focus. With A, B, C, where only C shares, C and B have the focus and A doesn't.
        hasFocus = hasFocus && screens[i] && screens[i]->SharesFocus();
    }
    for (const Ref<FEScreen>& screen : before) {
        if (!screen || Contains(screens, screen)) continue;
        screen->SetFocus(false);
        // Entered before TransitionOut sends its message, so a handler that asks IsTransitioning
        // for this screen gets true. The test avoids a second entry when the screen is still going
        // out from before.
        if (!Contains(m_screensTransitioningOut, screen)) m_screensTransitioningOut.push_back(screen);
        screen->TransitionOut();
    }
    for (const Ref<FEScreen>& screen : screens) {
        if (!screen || Contains(before, screen)) continue;
        if (!Contains(m_screensTransitioningIn, screen)) m_screensTransitioningIn.push_back(screen);
        screen->TransitionIn();
    }
}

// Only the id is described; screens get on a stack through PushScreen.
const bool FEScreenManager::Stack::g_described = engine::Describe<Stack>("ZT.FEScreenManager.Stack").Set<&Stack::m_id>("id");

const bool FEScreenManager::g_described = engine::Describe<FEScreenManager>("ZT.FEScreenManager")
                                              .Order(-100)
                                              .Set<&FEScreenManager::m_stacks>("stacks")
                                              .Set<&FEScreenManager::m_defaultStack>("default_stack")
                                              .Requires<engine::EventSystem>()
                                              .Requires<FEInputModule>();

}
