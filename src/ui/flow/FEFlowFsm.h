#pragma once
// Makes the graph on its object a part of the front end's flow. Templates lie in FEFlowFsms:
//
//     <object name="HeroCard"> <Graph graph="Flow/HeroCard"/> <ZT.FEFlowFsm/> </object>
//
// A graph that is pushed gets its enter event, which it answers in every state: <on event="ON_ENTER" to="Show"/>.
#include "engine/core/Component.h"
#include "engine/core/Enum.h"
#include <string>
#include <string_view>

namespace engine {
class Graph;
}

namespace ZT {

class FEFlowFsm : public engine::Component {
public:
    enum class eType : int32_t { Primary, Secondary, Child };

    eType Type() const { return m_type; }
    const std::string& StackName() const { return m_stackName; } // the flow stack that it belongs to
    void SetStackName(const std::string& name) { m_stackName = name; }
    engine::Ref<engine::Graph> GetFsm() const;

    // The controller's calls.
    void OnPushed(engine::Ref<engine::Graph> parentFsm, std::string_view overrideEnterEvent);
    void OnPopped(std::string_view exitEvent); // told to the parent, if that is still in the state from which this was pushed

    void Start() override;
    void OnDestroy() override;

private:
    eType m_type = eType::Child;
    std::string m_enterEvent = "ON_ENTER", m_stackName, m_parentState;
    engine::Ref<engine::Graph> m_parentFSM;
    static const bool g_described;
};
ENUM_NAMES(FEFlowFsm::eType, Primary, Secondary, Child)

}
