// The actions that graphs of all kinds use.
#include "engine/core/BoundCall.h"
#include "engine/core/Describe.h"
#include "engine/graph/Graph.h"
#include <fmt/format.h>

namespace engine {

// <Wait seconds="2"/>, of game time. The event leaves a state whose other actions go on for ever.
class WaitAction : public GraphAction {
    float m_seconds = 1;
    GraphEvent m_event;
    void OnEnter() override { StartTask(Sleep()); }
    Task Sleep()
    {
        co_await Seconds(m_seconds);
        Finish();
        SendEvent(m_event);
    }
    static const bool g_described;
};
const bool WaitAction::g_described = Describe<WaitAction>("Wait").Set<&WaitAction::m_seconds>("seconds").Set<&WaitAction::m_event>("event");

// <SendEvent event="ON_NEXT"/>, to its own graph.
class SendEventAction : public GraphAction {
    GraphEvent m_event;
    void OnEnter() override
    {
        Finish();
        SendEvent(m_event);
    }
    static const bool g_described;
};
const bool SendEventAction::g_described = Describe<SendEventAction>("SendEvent").Set<&SendEventAction::m_event>("event");

// <Compare value="$stars" with="3" more="ON_RARE"/>, <Compare value="$state" with="PASSED" equal="ON_PASSED" every_frame="true"/>
class CompareAction : public GraphAction {
    Value m_value, m_with;
    GraphEvent m_equal, m_different, m_less, m_more;
    bool m_everyFrame = false;

    void OnEnter() override
    {
        if (!m_everyFrame) Finish();
        Compare();
    }
    void OnUpdate() override { Compare(); }
    void Compare()
    {
        const std::partial_ordering order = Order();
        if (order == 0) return SendEvent(m_equal);
        if (order < 0 && !m_less.empty()) return SendEvent(m_less);
        if (order > 0 && !m_more.empty()) return SendEvent(m_more);
        SendEvent(m_different);
    }
    std::partial_ordering Order() const // in the kind of the first
    {
        if (m_value.IsNumber()) return m_value.ToDouble() <=> m_with.ToDouble();
        if (m_value.IsText()) return m_value.AsText() <=> m_with.ToText();
        if (m_value.Kind() == eKind::Bool) return m_value.ToBool() <=> m_with.ToBool();
        return m_value == m_with ? std::partial_ordering::equivalent : std::partial_ordering::unordered;
    }
    static const bool g_described;
};
const bool CompareAction::g_described = Describe<CompareAction>("Compare")
                                            .Set<&CompareAction::m_value>("value")
                                            .Set<&CompareAction::m_with>("with")
                                            .Set<&CompareAction::m_equal>("equal")
                                            .Set<&CompareAction::m_different>("different")
                                            .Set<&CompareAction::m_less>("less")
                                            .Set<&CompareAction::m_more>("more")
                                            .Set<&CompareAction::m_everyFrame>("every_frame");

// <Call operation="HeroFinished"/>: an operation of the object, or else of the nearest one above it that has such.
class CallAction : public GraphAction {
    std::string m_operation;
    Ref<SceneObject> m_object = Owner();
    Value m_with;

    void OnEnter() override
    {
        Finish();
        if (!m_object || !CallNearest(*m_object, m_operation, m_with)) LogError(fmt::format("nothing has an operation {}", m_operation));
    }
    static const bool g_described;
};
const bool CallAction::g_described = Describe<CallAction>("Call")
                                         .Set<&CallAction::m_operation>("operation")
                                         .Set<&CallAction::m_object>("object")
                                         .Set<&CallAction::m_with>("with");

// <SetVariable variable="$count" value="3"/>
class SetVariableAction : public GraphAction {
    Value m_variable, m_value;
    void OnEnter() override
    {
        m_variable = m_value;
        Finish();
    }
    static const bool g_described;
};
const bool SetVariableAction::g_described =
    Describe<SetVariableAction>("SetVariable").Set<&SetVariableAction::m_variable>("variable").Set<&SetVariableAction::m_value>("value");

// <SetActive object="Badge" active="false"/>
class SetActiveAction : public GraphAction {
    Ref<SceneObject> m_object = Owner();
    bool m_active = true;
    void OnEnter() override
    {
        Finish();
        if (m_object) m_object->SetActive(m_active);
    }
    static const bool g_described;
};
const bool SetActiveAction::g_described =
    Describe<SetActiveAction>("SetActive").Set<&SetActiveAction::m_object>("object").Set<&SetActiveAction::m_active>("active");

}
