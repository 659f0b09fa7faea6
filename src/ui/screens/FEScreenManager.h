#pragma once
// Shows the screens of the front end. Code pushes a screen by name on one of a few stacks, and takes it off again:
//
//     FEScreenManager::Instance()->PushScreen("HeroCardScreen", "overlay");
//
// That only notes the wish and switches off pointers and keys. With the next frame the manager joins all stacks, in their order, and works
// out which layers come in and go out, how they lie above each other, which screens and layers have the focus, and tells them. Pointers and
// keys come back once no layer moves any more. The top of all stacks is the current screen: it gets "OnUpdateCurrent" in each quiet frame,
// and the back key.
//
// Messages to a screen, and to everything on its layers: "OnFocus", "OnUnfocus", "OnTransitionInStarted", "OnTransitionInFinished",
// "OnTransitionOutStarted", "OnTransitionOutFinished", "OnBackButton". A layer's transition messages carry the layer.
#include "engine/core/SceneObject.h"
#include "foundation/scene/SceneObjectUtils.h"
#include "player/FrontEnd.h"
#include "ui/screens/FELayer.h"
#include "ui/screens/FEScreen.h"
#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace engine {
class EventSystem;
}

namespace ZT {

class FEScreenManager : public engine::Component, public FrontEnd {
public:
    using Screens = std::vector<engine::Ref<FEScreen>>;
    using Layers = std::vector<engine::Ref<FELayer>>;
    struct Stack {
        std::string m_id;
        Screens m_screenStack; // the lowest first
        static const bool g_described;
    };

    static engine::Ref<FEScreenManager> Instance();

    // The empty stack name is the default stack. A screen is on one stack at most, once.
    void PushScreen(std::string_view screenName, std::string_view stackName = {});
    void RemoveScreen(std::string_view screenName, std::string_view stackName = {});
    void RemoveScreen(const FEScreen* screen); // from its stack, unless others have cleared that
    void ClearScreenStack(std::string_view stackName = {});
    void SetScreenStack(const std::vector<std::string>& screenList, std::string_view stackName = {}); // nothing when it holds just these

    bool HasScreen(const std::string& screenName) override { return bool(FindScreen(screenName, false)); }
    void SendFlowEvent(std::string_view event) override;
    // A screen that is not loaded yet is loaded first. None when there is no such.
    engine::Ref<FEScreen> FindScreen(std::string_view screenName, bool errorOnFailure = true);
    void PrepareScreen(std::string_view screenName) const; // its template is read, no more
    void ForceLoadScreenProxy(std::string_view screenName) { FindScreen(screenName, true); }
    engine::Ref<FELayer> FindLayer(std::string_view layerName, bool errorOnFailure = true) const;

    engine::Ref<FEScreen> GetCurrentScreen() const { return m_screenStack.empty() ? engine::Ref<FEScreen>() : m_screenStack.back(); }
    engine::Ref<FEScreen> GetScreenBelow(const FEScreen* screen) const; // none below the lowest
    int GetStackSize() const { return int(m_screenStack.size()); }      // of all stacks together
    const Screens* GetScreenStack(std::string_view stackName = {}) const;
    const Layers& GetActiveLayers() const { return m_activeLayers; }
    bool IsAtScreen(std::string_view screenName) const; // it is the current one
    // includeDirty: or will be with the next frame.
    bool IsScreenOnStack(std::string_view screenName, bool includeDirty = false) const;
    bool IsScreenOnStack(const FEScreen* screen, bool includeDirty = false) const;
    bool IsScreenOnDirtyStack(std::string_view screenName) const; // shown or still to be shown, and not taken off
    bool IsScreenOnDirtyStack(const FEScreen* screen) const;
    bool IsTransitioning() const; // a layer moves, or the stacks have changed
    bool IsTransitioning(std::string_view screenName) const;
    bool IsTransitioningOut() const;
    bool IsLayerVisible(const FELayer* layer) const;
    bool IsLayerVisible(std::string_view layerName) const;
    bool IsLayerActive(const FELayer* layer) const; // it takes pointers and keys
    bool IsLayerActive(std::string_view layerName) const;

    void AllowInputDuringTransition();                                   // at once
    engine::Ref<engine::SceneObject> currentSelectedSceneObject() const; // of the controls
    void CloseNote(engine::Component& note); // a press elsewhere did: it only closes, and doesn't reach the screens around it
    // What comes in waits for what goes out, and for screens that were just loaded. What waits together comes in the same frame.
    bool MayTransitionIn();
    uint64_t MinFrameForTransitionIn() const { return m_minFrameForTransitionIn; }
    void SetMinFrameForTransitionIn(uint64_t frame) { m_minFrameForTransitionIn = frame; }
    // What goes out stays until the next is loaded and all that go out with it have finished.
    bool MayBeGone() const;
    void KeepWhatGoesOut(); // called in each frame by what still moves

    template <class T> engine::Ref<T> GetComponentOnScreen(std::string_view screenName, bool errorOnFailure = true)
    {
        return On<T>(FindScreen(screenName, errorOnFailure));
    }
    template <class T> engine::Ref<T> GetComponentInChildrenOfScreen(std::string_view screenName) // inactive ones too
    {
        const engine::Ref<FEScreen> screen = FindScreen(screenName);
        return screen ? SceneObjectUtils::GetComponentInChildren<T>(screen->Owner(), true) : engine::Ref<T>();
    }
    template <class T> engine::Ref<T> GetComponentOnLayer(std::string_view layerName) { return On<T>(FindLayer(layerName)); }
    template <class T> engine::Ref<T> GetComponentOnLayer() { return FirstOn<T>(m_layers); }
    template <class T> engine::Ref<T> GetComponentOnActiveLayer() { return FirstOn<T>(m_activeLayers); }
    template <class T> engine::Ref<T> GetComponentOnActiveScreen() // or else on one that comes with the next frame
    {
        engine::Ref<T> found = FirstOn<T>(m_screenStack);
        for (size_t i = 0; !found && i < m_stacks.size(); ++i) found = FirstOn<T>(m_stacks[i].m_screenStack);
        return found;
    }

    // Screens and layers do this themselves.
    void RegisterScreen(FEScreen& screen);
    void UnregisterScreen(FEScreen& screen);
    void RegisterLayer(FELayer& layer);
    void UnregisterLayer(FELayer& layer);

    void Awake() override;
    void Update() override;

private:
    template <class T, class Owner> static engine::Ref<T> On(const engine::Ref<Owner>& owner)
    {
        return owner ? owner->template Get<T>() : engine::Ref<T>();
    }
    template <class T, class Owner> static engine::Ref<T> FirstOn(const std::vector<engine::Ref<Owner>>& owners)
    {
        for (const engine::Ref<Owner>& owner : owners)
            if (const engine::Ref<T> found = On<T>(owner)) return found;
        return {};
    }
    const FEScreen* Registered(std::string_view screenName) const;
    const Stack* FindStack(std::string_view stackName) const;
    Stack* FindStack(std::string_view stackName) { return const_cast<Stack*>(std::as_const(*this).FindStack(stackName)); }
    void CheckBackKey();
    void NoteEdit();
    void UpdateLayers();
    Screens JoinStacks() const;
    Layers OrderLayers(const Screens& screens) const;
    void PlaceLayers(const Layers& needed);
    void MoveLayers(const Layers& needed);
    void ChooseActiveLayers(const Screens& screens);
    void MoveScreens(const Screens& screens);
    void FinishTransitions(Screens& screens, bool isComingIn);
    bool AreLayersMoving(const FEScreen& screen) const;

    std::vector<Stack> m_stacks; // a screen of a later one lies above all screens of an earlier one
    std::string m_defaultStack;
    Screens m_screens;
    std::map<std::string, engine::Ref<FEScreen>, std::less<>> m_screenLookup;
    Layers m_layers;
    std::map<std::string, engine::Ref<FELayer>, std::less<>> m_layerLookup;
    Screens m_screenStack; // all stacks joined, as shown
    Layers m_visibleLayers, m_activeLayers;
    Layers m_allVisibleLayers; // with those that still go out, in drawing order
    Screens m_screensTransitioningIn, m_screensTransitioningOut;
    engine::Ref<engine::EventSystem> m_eventSystem;
    uint64_t m_minFrameForTransitionIn = 0, m_frameOfTransitionIn = 0, m_minFrameToBeGone = 0;
    bool m_dirty = false, m_updatingStack = false, m_editedInUpdate = false, m_wasBackKeyDown = false;
    static const bool g_described;
};

}
