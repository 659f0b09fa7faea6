#include "engine/core/BoundCall.h"
#include "engine/core/Describe.h"
#include "engine/core/Log.h"

namespace engine {

void BoundCall::operator()(const Value& passed) const
{
    SceneObject* target = m_target;
    if (!target) return LogError("the target of {} does not exist", m_operation);
    const Value argument = !m_constant.empty() ? Value(m_constant) : m_object ? Value(m_object) : passed;
    bool isHandled = false;
    std::vector<Ref<Component>> components;
    for (const auto& component : target->Components()) components.push_back(component.get());
    for (const Ref<Component>& component : components)
        if (component && (m_component.empty() || component->GetType().Name() == m_component))
            isHandled |= component->Call(m_operation, argument);
    if (!isHandled) LogError("{} has no operation {}", target->Path(), m_operation);
}

void CallAll(const std::vector<BoundCall>& calls, const Value& passed)
{
    for (const BoundCall& call : std::vector(calls)) call(passed);
}

bool CallNearest(SceneObject& object, std::string_view operation, const Value& with)
{
    for (SceneObject* above = &object; above; above = above->Parent()) {
        bool isCalled = false;
        for (size_t i = 0; i < above->Components().size(); ++i) isCalled |= above->Components()[i]->Call(operation, with);
        if (isCalled) return true;
    }
    return false;
}

const bool BoundCall::g_described = Describe<BoundCall>("BoundCall")
                                        .Set<&BoundCall::m_target>("target")
                                        .Set<&BoundCall::m_component>("component")
                                        .Set<&BoundCall::m_operation>("call")
                                        .Set<&BoundCall::m_constant>("with")
                                        .Set<&BoundCall::m_object>("object");

}
