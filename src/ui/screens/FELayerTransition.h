#pragma once
// What a layer does while it comes in and goes out. They stand on the layer's object or below it.
#include "engine/core/Component.h"
#include <string>
#include <vector>

namespace engine {
class Graph;
}

namespace ZT {

class UITweener;

class FELayerTransition : public engine::Component {
public:
    virtual void StartTransitionIn() = 0;
    virtual void StartTransitionOut() = 0;
    virtual bool UpdateTransitionIn(float dt) = 0; // true while it still runs; real seconds since the last call
    virtual bool UpdateTransitionOut(float dt) = 0;

private:
    static const bool g_described;
};

// Plays tweeners: some on the way in, some on the way out, some forwards and then backwards.
class FETweenTransition : public FELayerTransition {
public:
    void StartTransitionIn() override;
    void StartTransitionOut() override;
    bool UpdateTransitionIn(float dt) override;
    bool UpdateTransitionOut(float dt) override;

private:
    std::vector<engine::Ref<UITweener>> m_inTweens, m_outTweens, m_reversibleTweens;
    static const bool g_described;
};

// Waits for tweeners that others start.
class FEWaitForTweensTransition : public FELayerTransition {
public:
    void StartTransitionIn() override {}
    void StartTransitionOut() override {}
    bool UpdateTransitionIn(float dt) override;
    bool UpdateTransitionOut(float dt) override { return UpdateTransitionIn(dt); }

private:
    std::vector<engine::Ref<UITweener>> m_tweeners;
    static const bool g_described;
};

}

// Sends an event to graphs and waits until each has reached a state.
class FEFsmEventLayerTransition : public ZT::FELayerTransition {
public:
    void StartTransitionIn() override { SendToAll(m_inEvent); }
    void StartTransitionOut() override { SendToAll(m_outEvent); }
    bool UpdateTransitionIn(float dt) override;
    bool UpdateTransitionOut(float dt) override;

private:
    void SendToAll(const std::string& event);
    bool IsOnItsWay(const std::string& event, const std::string& target, const std::string& opposite);
    std::vector<engine::Ref<engine::Graph>> m_fsms;
    std::string m_inEvent = "ON_TRANSITION_IN", m_outEvent = "ON_TRANSITION_OUT", m_inTargetState = "IN", m_outTargetState = "OUT";
    static const bool g_described;
};
