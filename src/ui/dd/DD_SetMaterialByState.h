#pragma once
// Gives the renderer on its object the material of the state that the value names.
#include "engine/core/Event.h"
#include "engine/picture/Renderer.h"
#include "ui/dd/Listeners.h"

namespace ZT {

class DD_SetMaterialByState : public UIDataDictionaryListener {
public:
    engine::Event<> OnMaterialChanged;
    void OnVariableUpdated(const engine::Value& value) override;

private:
    engine::Ref<engine::Renderer> m_renderer;
    using State = StateRow<std::shared_ptr<engine::Material>>;
    std::vector<State> m_states;
    const State* m_shown = nullptr;
    std::string m_defaultState;
    static const bool g_described;
};

}
