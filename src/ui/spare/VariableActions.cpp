// How graphs exchange values with the variable scratch, and get the objects that content chose for them.
#include "engine/core/Describe.h"
#include "engine/graph/GraphAction.h"
#include "foundation/scene/SceneObjectUtils.h"
#include "server/ServerTime.h"
#include "ui/spare/VariableScratch.h"
#include "ui/variables/FsmVariableUtils.h"

namespace ZT::Fsm {

using engine::Describe;
using engine::Graph;
using engine::GraphAction;
using engine::Ref;
using engine::SceneObject;
using engine::Value;

// Empties the table for everyone who uses it, not just for this graph.
class ClearVariableScratch : public GraphAction {
    void OnEnter() override
    {
        VariableScratch::Instance()->Clear();
        Finish();
    }
    static const bool g_described;
};
const bool ClearVariableScratch::g_described = Describe<ClearVariableScratch>("ZT.Fsm.ClearVariableScratch");

// <ZT.Fsm.GetScratchVariable from="chosen_item"/>, into the graph's variable of that name or of another one
class GetScratchVariable : public GraphAction {
    // With from="chosen_item" and no "to", the value goes into the graph's variable chosen_item.
    std::string m_variableName, m_targetVariableName;
    void OnEnter() override
    {
        const std::string& target = m_targetVariableName.empty() ? m_variableName : m_targetVariableName;
        // A name that is absent from the scratch arrives as null, which is handed on like any
        // other value.
        FsmVariableUtils::SetVaraibleFromObject(GetGraph(), target, VariableScratch::Instance()->GetVariable(m_variableName));
        Finish();
    }
    static const bool g_described;
};
const bool GetScratchVariable::g_described = Describe<GetScratchVariable>("ZT.Fsm.GetScratchVariable")
                                                 .Set<&GetScratchVariable::m_variableName>("from")
                                                 .Set<&GetScratchVariable::m_targetVariableName>("to");

// The way back of GetScratchVariable: "from" names the graph's variable, and "to" the scratch's,
// which falls back to the same name when left empty.
class SetScratchVariable : public GraphAction {
    std::string m_variableName, m_scratchVariableName;
    void OnEnter() override
    {
        const Value value = FsmVariableUtils::GetVariableValue(GetGraph().FindVariable(m_variableName));
        VariableScratch::Instance()->SetVariable(m_scratchVariableName.empty() ? m_variableName : m_scratchVariableName, value);
        Finish();
    }
    static const bool g_described;
};
const bool SetScratchVariable::g_described = Describe<SetScratchVariable>("ZT.Fsm.SetScratchVariable")
                                                 .Set<&SetScratchVariable::m_variableName>("from")
                                                 .Set<&SetScratchVariable::m_scratchVariableName>("to");

// Until the server's clock has reached the seconds that are noted there.
class WaitForTimeInScratchVariable : public GraphAction {
    std::string m_variableName;
    double m_time = -1;
    void OnEnter() override
    {
        // Read once on entering, so a later change of the scratch variable doesn't move the end of
        // a wait that has begun.
        m_time = VariableScratch::Instance()->GetVariable(m_variableName).ToDouble();
        // Checked at once, so that a time already past finishes the action without waiting for an
        // update. With 1000 noted, a clock at 999.5 goes on waiting and one at 1000 finishes.
        OnUpdate();
    }
    void OnUpdate() override
    {
        if (ServerTime::GetCurrentTimeInSeconds() >= m_time) Finish();
    }
    static const bool g_described;
};
const bool WaitForTimeInScratchVariable::g_described = Describe<WaitForTimeInScratchVariable>("ZT.Fsm.WaitForTimeInScratchVariable")
                                                           .Set<&WaitForTimeInScratchVariable::m_variableName>("variable");

// Asks the components below, which content has set up, to fill the graph's variables.
class SendInitVariablesMessage : public GraphAction {
    std::string m_childName; // empty: the graph's own object
    void OnEnter() override
    {
        // An empty name takes the graph's own object. When no child has the name, nothing is sent,
        // but the action still finishes and the graph goes on.
        const Ref<SceneObject> target = m_childName.empty() ? Owner() : SceneObjectUtils::FindChildSceneObject(*Owner(), m_childName);
        // The text must match the name under which the components below register their method with
        // On. The graph goes along as the argument, so they know whose variables to fill.
        if (target) target->Broadcast("OnInitFsmVariables", &GetGraph());
        Finish();
    }
    static const bool g_described;
};
const bool SendInitVariablesMessage::g_described =
    Describe<SendInitVariablesMessage>("ZT.Fsm.SendInitVariablesMessage").Set<&SendInitVariablesMessage::m_childName>("child");

// <ZT.Fsm.SetVariableToSceneObject> <objects variable="target" object="Home/Garage"/> </ZT.Fsm.SetVariableToSceneObject>
struct ObjectDetails {
    // One row of a component's list: which variable gets what. The component's name is read by
    // SetVariableToObject alone; the other two setters use just the object.
    std::string m_variableName, m_component;
    Ref<SceneObject> m_object;
    static const bool g_described;
};
const bool ObjectDetails::g_described = Describe<ObjectDetails>("ZT.Fsm.ObjectDetails")
                                            .Set<&ObjectDetails::m_variableName>("variable")
                                            .Set<&ObjectDetails::m_object>("object")
                                            .Set<&ObjectDetails::m_component>("component");

// Holds the rows and the loop that the three setters below share. A setter adds the kind of
// variable it fills and the way a row becomes a value.
class InitVariables : public engine::Component {
protected:
    std::vector<ObjectDetails> m_objects;
    // The conversion is a plain function pointer, so the lambdas passed in can't capture anything;
    // what they need has to be in the row.
    void Init(Ref<Graph> graph, engine::eVariable kind, Value (*toValue)(const ObjectDetails& details)) const
    {
        // A row whose variable the graph lacks, or has with another kind, is passed over silently,
        // and its value isn't even worked out. One set of rows can therefore serve graphs that
        // declare only some of the variables.
        for (const ObjectDetails& details : m_objects)
            if (engine::GraphVariable* variable = graph->FindVariable(details.m_variableName, kind)) variable->Set(toValue(details));
    }
    static const bool g_described;
};
const bool InitVariables::g_described = Describe<InitVariables>("ZT.Fsm.InitVariables").Set<&InitVariables::m_objects>("objects");

class SetVariableToSceneObject : public InitVariables {
    void OnInitFsmVariables(Ref<Graph> graph)
    {
        Init(graph, engine::eVariable::SceneObject, [](const ObjectDetails& details) { return Value(details.m_object); });
    }
    static const bool g_described;
};
// The method is private and isn't virtual; this registration is what ties it to the message of
// SendInitVariablesMessage.
const bool SetVariableToSceneObject::g_described = Describe<SetVariableToSceneObject>("ZT.Fsm.SetVariableToSceneObject")
                                                       .On<&SetVariableToSceneObject::OnInitFsmVariables>("OnInitFsmVariables");

// To the component of the class that is named, or to the object itself.
class SetVariableToObject : public InitVariables {
    void OnInitFsmVariables(Ref<Graph> graph)
    {
        // The variable's kind is Object here, even when the row gives the scene object itself. A
        // variable declared as SceneObject is filled by SetVariableToSceneObject instead.
        Init(graph, engine::eVariable::Object, [](const ObjectDetails& details) {
            if (details.m_component.empty()) return Value(details.m_object);
            const engine::Type* type = engine::Type::Find(details.m_component);
            // A class name that isn't known sets the variable to null rather than leaving its
            // former value.
            return Value(type ? details.m_object->Get(*type) : nullptr);
        });
    }
    static const bool g_described;
};
const bool SetVariableToObject::g_described =
    Describe<SetVariableToObject>("ZT.Fsm.SetVariableToObject").On<&SetVariableToObject::OnInitFsmVariables>("OnInitFsmVariables");

class SetVariableToObjectName : public InitVariables {
    void OnInitFsmVariables(Ref<Graph> graph)
    {
        // The name is taken when the message arrives, so renaming the object later doesn't change
        // the variable.
        Init(graph, engine::eVariable::String, [](const ObjectDetails& details) { return Value(details.m_object->Name()); });
    }
    static const bool g_described;
};
const bool SetVariableToObjectName::g_described = Describe<SetVariableToObjectName>("ZT.Fsm.SetVariableToObjectName")
                                                      .On<&SetVariableToObjectName::OnInitFsmVariables>("OnInitFsmVariables");

}
