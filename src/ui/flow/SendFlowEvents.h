#pragma once
// What turns clicks, keys and what happens to a screen into events of flow graphs. They stand on a screen or below a layer, and send to the
// flow stack that is named like the stack of their screen. A plain button needs none of them: <Button event="ON_HOME"/> does the same.
#include "engine/input/Input.h"
#include "engine/ui/pointer/Handlers.h"
#include <string>

namespace engine {
class Graph;
}

namespace ZT {

class SendFlowEventOnBackButton : public engine::Component {
    void OnBackButton();
    std::string m_eventName = "ON_BACK";
    static const bool g_described;
};

class SendFlowEventOnKeyPress : public engine::Component {
public:
    void Update() override;

private:
    engine::eKey m_keyName = engine::eKey::None;
    std::string m_eventName = "ON_BACK";
    static const bool g_described;
};

class SendFlowEventOnClick : public engine::Component, public engine::IPointerClickHandler {
public:
    void OnPointerClick(engine::PointerEventData& data) override;

private:
    std::string m_eventName;
    static const bool g_described;
};

// The others listen to the button on their object.
class SendFlowEventToNamedStackOnClick : public engine::Component {
public:
    void Awake() override;

private:
    void OnClick();
    std::string m_eventName, m_stackName;
    static const bool g_described;
};

class PushFlowFsmOnClick : public engine::Component {
public:
    void Awake() override;

private:
    void OnClick();
    std::string m_fsmName, m_enterEvent;
    static const bool g_described;
};

// To any graph; the nearest one above when content names none.
class SendFsmEventOnClick : public engine::Component {
public:
    void Awake() override;

private:
    void OnClick();
    engine::Ref<engine::Graph> m_fsm;
    std::string m_eventName = "ON_CLICK";
    static const bool g_described;
};

// Tells the graph on its object what happens to the screen or layer. An empty event is not sent.
class SendScreenTransitionEvents : public engine::Component {
    template <std::string SendScreenTransitionEvents::* EVENT> void Send() { SendToGraph(this->*EVENT); }
    void SendToGraph(const std::string& event);
    std::string m_transitionInStarted = "ON_TRANSITION_IN_STARTED", m_transitionInFinished = "ON_TRANSITION_IN_FINISHED";
    std::string m_transitionOutStarted = "ON_TRANSITION_OUT_STARTED", m_transitionOutFinished = "ON_TRANSITION_OUT_FINISHED";
    std::string m_focus = "ON_FOCUS", m_unfocus = "ON_UNFOCUS";
    static const bool g_described;
};

}
