#pragma once
// A call that content binds to an event of a control:
//     <Button> <click target="Screen" call="OnCampaign"/> <click target="." component="TopBar" call="Show" with="fuel"/> </Button>
// The operation is one that a component describes with On. It gets the constant of "with" or the object of "object" (which an operation
// may also take as one of its components), else what the event passes on.
#include "engine/core/Object.h"
#include "engine/core/Value.h"
#include <string>
#include <vector>

namespace engine {

class SceneObject;

struct BoundCall {
    Ref<SceneObject> m_target;
    std::string m_component; // its class; empty: every component on the target that has the operation
    std::string m_operation;
    std::string m_constant;
    Ref<SceneObject> m_object;
    void operator()(const Value& passed = {}) const; // also on inactive objects; a missing target or operation is logged
    static const bool g_described;
};

// Calls them in order.
void CallAll(const std::vector<BoundCall>& calls, const Value& passed = {});

// Calls an operation of the object, or else of the nearest one above it that has such. False when there is none.
bool CallNearest(SceneObject& object, std::string_view operation, const Value& with = {});

}
