#pragma once
// One drawn piece of the front end, a canvas or a camera, that screens name and may share. The manager tells it when to come in and go out;
// it then runs the transitions on its object and below, and tells everything there by messages. Its object is active from the start of its
// way in to the end of its way out.
#include "ui/screens/WhileShown.h"
#include <string>

namespace engine {
class Camera;
class Canvas;
class CanvasRaycaster;
}

namespace ZT {

class FELayer : public engine::Component {
public:
    enum class eState : int32_t { TRANSITIONING_IN, IN, TRANSITIONING_OUT, OUT };

    virtual void Init(); // once: makes it known to the manager, and hides it until it is needed
    virtual void SetFocus(bool activate);
    virtual void SetDepth(int depth) { (void)depth; } // its place in the drawing order, 0 at the bottom
    void TransitionIn();
    void TransitionOut();

    eState State() const { return m_state; }
    bool IsTransitioning() const { return m_state == eState::TRANSITIONING_IN || m_state == eState::TRANSITIONING_OUT; }
    bool IsTransitioningOut() const;
    bool IsTransitioningAndActive() const;
    bool HasFocus() const { return m_hasFocus; }
    bool IsInitialised() const { return m_initialised; }
    const std::string& StackName() const { return m_stackName; } // of the topmost screen that uses it
    void SetStackName(const std::string& name) { m_stackName = name; }
    Visit& CurrentVisit() { return m_visit; }

    void Start() override { Init(); }
    void OnDestroy() override;

private:
    engine::Task ComeIn();
    engine::Task GoOut();
    void Run(engine::Task task);
    eState m_state = eState::OUT;
    bool m_hasFocus = false, m_initialised = false;
    engine::TaskHandle m_transitionCoroutine; // runs on the manager, so that it goes on while the layer is inactive
    std::string m_stackName;
    Visit m_visit;
    static const bool g_described;
};

// Its canvas takes pointers only while the layer has the focus.
class FECanvasLayer : public FELayer {
public:
    void Init() override;
    void SetDepth(int depth) override;
    engine::Ref<engine::Canvas> GetCanvas() const { return m_canvas; }

private:
    void OnFocus() { SetCatching(true); }
    void OnUnfocus() { SetCatching(false); }
    void OnTransitionInStarted();
    void OnTransitionOutFinished();
    void SetCatching(bool catches);
    engine::Ref<engine::Canvas> m_canvas;
    engine::Ref<engine::CanvasRaycaster> m_raycaster; // may be absent
    static const bool g_described;
};

class FECameraLayer : public FELayer {
public:
    void Awake() override;
    void SetDepth(int depth) override;

private:
    void OnTransitionInStarted();
    void OnTransitionOutFinished();
    engine::Ref<engine::Camera> m_camera; // the one on its own object when content names none
    static const bool g_described;
};

}
