#pragma once
// What a state of a graph does. Game code derives a class, describes it, and content names it in a state:
//
//     class ShowBanner : public engine::GraphAction {
//         std::string m_text;                                  // text="TEXT_Won", or text="$title" for a variable of the graph
//         engine::Ref<engine::SceneObject> m_banner = Owner(); // banner="Face/Banner", from the graph's object
//         engine::GraphEvent m_closed;                         // closed="ON_CLOSED"
//         void OnEnter() override { ...; Finish(); }
//         static const bool g_described;
//     };
//
// A field that stands for a variable is the variable: it has its value before each call, and what the action stores in it is in the
// variable after the call, and already when the action sends an event or finishes. A task of the action sees it as it was at the last of
// these calls. Fields keep their values after the state is left.
#include "engine/core/Object.h"
#include "engine/core/Task.h"
#include "engine/core/Value.h"
#include <string>
#include <vector>

namespace engine {

class Graph;
class SceneObject;
struct GraphActionPlan;

// The name of an event as a field of an action. The graph must answer it somewhere.
struct GraphEvent : std::string {
    GraphEvent() = default;
    GraphEvent(const char* name) : std::string(name) {}
    explicit GraphEvent(std::string name) : std::string(std::move(name)) {}
};

class GraphAction : public Object {
public:
    GraphAction();
    ~GraphAction() override;
    bool IsActive() const { return m_isActive; } // entered, and neither finished nor left
    const std::string& Name() const;             // as content names it

protected:
    virtual void OnEnter() {}
    virtual void OnUpdate() { m_wantsUpdates = false; } // each frame after the one in which the state was entered, until it finishes
    virtual void OnFixedStep() {}                       // likewise, once the action has called UseFixedSteps
    virtual void OnExit() {}                            // the state is left, for whatever reason; also when the action had finished

    // Once all actions of a state have finished, the graph gets the event "FINISHED". An event that the action sends in the same call wins,
    // whichever comes first. When the state was left meanwhile this does nothing.
    void Finish();
    void SendEvent(std::string_view event); // to its own graph; acts at once
    void UseFixedSteps();
    void StartTask(Task task); // ends with the state; started on the graph instead (GetGraph().StartTask) it goes on
    void LogError(std::string_view message) const;

    Graph& GetGraph() const { return *m_graph; }
    Ref<SceneObject> Owner() const; // the graph's object
    const std::string& StateName() const;
    size_t Place() const { return m_place; } // among the state's actions, from 0
    bool IsAnotherActive() const;            // another action of the same state

private:
    friend class Graph;
    void SetFinished();
    void TakeVariables();
    void GiveVariables();

    Graph* m_graph;
    const GraphActionPlan* m_plan = nullptr;
    struct Bound {
        uint32_t m_changes = 0; // of the variable, when it was taken
        Value m_value;          // of the field, then
    };
    std::vector<Bound> m_bound;
    std::vector<TaskHandle> m_tasks;
    size_t m_place = 0;
    uint32_t m_visit = 0, m_callVisit = 0; // which stay in its state it belongs to, and the innermost running call of it
    bool m_isActive = false, m_wasEntered = false, m_wantsUpdates = false, m_wantsFixedSteps = false;
};

}
