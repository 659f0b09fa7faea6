#pragma once
// Leads through the front end. Graphs say which screens show when; code and buttons send them events:
//
//     ZT::SendFlowEvent("ON_START_MISSION");
//
// There are a few stacks of graphs, named as the stacks of screens are: the primary one, whose name is empty, "overlay", "game" and "clan".
// At the bottom of each runs one graph for good. Sub-flows are pushed on it and take its events until they are popped.
#include "engine/core/Component.h"
#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace engine {
class Graph;
}

namespace ZT {

class FEFlowFsm;

class FEFlowController : public engine::Component {
public:
    using Stack = std::vector<engine::Ref<FEFlowFsm>>; // the bottom first

    static engine::Ref<FEFlowController> Instance();

    // A name that no stack has means the primary stack, everywhere.
    bool SendFlowEvent(std::string_view eventName, std::string_view stackName = {}); // whether the top graph answers it now
    void PushFlowFsm(std::string_view fsmName, std::string_view overrideEnterEvent = {}, std::string_view stackName = {});
    void PopFlowFsm(std::string_view fsmName, std::string_view exitEvent = {}, std::string_view stackName = {}); // only the top one
    void RemoveAllChildFsms(std::string_view stackName = {});

    const Stack& GetStack(std::string_view stackName = {}) const; // empty when there are no stacks
    engine::Ref<engine::Graph> GetCurrentFsm(std::string_view stackName = {}) const;
    std::string GetCurrentFsmName(std::string_view stackName = {}) const;   // "none" when there are no stacks
    std::string GetCurrentStateName(std::string_view stackName = {}) const; // likewise
    bool IsAtState(std::string_view stateName, std::string_view stackName = {}) const;
    void SetState(std::string_view stateName, std::string_view stackName = {});

    // Graphs do this themselves.
    void RegisterSubFsm(FEFlowFsm& fsm);
    void UnregisterSubFsm(FEFlowFsm& fsm);
    bool IsOnStack(const FEFlowFsm& fsm) const;

    void Awake() override;
    void OnDestroy() override;

private:
    Stack* FindStack(std::string_view stackName);
    engine::Ref<FEFlowFsm> FindFsm(std::string_view fsmName);
    std::vector<Stack> m_fsmStack; // the primary one first
    std::map<std::string, engine::Ref<FEFlowFsm>, std::less<>> m_subFlowFsms;
    static const bool g_described;
};

// To nobody where there is no flow: a battle can do without.
inline void SendFlowEvent(std::string_view eventName, std::string_view stackName = {})
{
    if (const auto flow = FEFlowController::Instance()) flow->SendFlowEvent(eventName, stackName);
}

}
