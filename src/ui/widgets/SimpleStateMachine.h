#pragma once
// Shows one of its children and hides the others: each is a state, named by its object.
//
//     <object name="Lock"> <ZT.SimpleStateMachine state="LOCKED"/> <object name="LOCKED"/> <object name="OPEN"/> </object>
#include "engine/core/Component.h"
#include <string>
#include <string_view>

namespace ZT {

class SimpleStateMachine : public engine::Component {
public:
    void SetState(std::string_view state); // also on an inactive object; a name that no child has hides them all
    bool IsState(std::string_view state) const { return m_state == state; }
    const std::string& GetState() const { return m_state; }
    bool HasState(std::string_view state) const { return bool(GetStateObject(state)); }
    engine::Ref<engine::SceneObject> GetStateObject(std::string_view state) const;
    engine::Ref<engine::SceneObject> GetCurrentStateSceneObject() const { return GetStateObject(m_state); }
    engine::Transform* GetCurrentStateTransform() const;

    void Awake() override;
    void OnEnable() override { ShowState(); }

private:
    void ShowState();
    engine::Task ShowStateLater();
    std::string m_state;
    static const bool g_described;
};

}
