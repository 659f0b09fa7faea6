#pragma once
// What the marks of a clip can call on the clip's object: SendAnimationEvent, PlaySound and SendEngineEvent, each with a text.
#include "engine/core/BoundCall.h"
#include "engine/core/SceneObject.h"
#include "engine/graph/Graph.h"
#include <functional>
#include <string>
#include <vector>

namespace ZT {

// Turns events of clips at or below its object into events of graphs: <map event="hit" graph="Banner" graph_event="ON_HIT"/>
class AnimationEventReceiver : public engine::Component {
public:
    struct Mapping {
        std::string m_eventName;
        engine::Ref<engine::Graph> m_fsm;
        std::string m_fsmEvent;
        static const bool g_described;
    };
    void ReceiveEvent(std::string_view eventName); // every mapping of that name

private:
    std::vector<Mapping> m_mappings;
    static const bool g_described;
};

// Hands the event to every receiver on its object and above, the nearest first.
class AnimationEventSender : public engine::Component {
public:
    void SendAnimationEvent(std::string eventName);

private:
    static const bool g_described;
};

class AnimationEventSoundPlayer : public engine::Component {
public:
    static void SetPlayer(std::function<void(const std::string& soundId)> player); // who plays them, for the current world
    void PlaySound(std::string soundId);

private:
    static const bool g_described;
};

}

// Makes the calls that content binds to an event: <event id="boom"> <call target="Light" call="Flash"/> </event>
class AnimationEventEngineEvent : public engine::Component {
public:
    struct Event {
        std::string m_id;
        std::vector<engine::BoundCall> m_event;
        static const bool g_described;
    };
    void SendEngineEvent(std::string id); // the first of that name

private:
    std::vector<Event> m_events;
    static const bool g_described;
};

namespace ZT {

// So that copies of one object don't move in step.
class StartAnimationAtRandomTime : public engine::Component {
    void OnEnable() override;
    static const bool g_described;
};

}
