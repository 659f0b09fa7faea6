#pragma once
// The way from home to what the city celebrates now. The reward of the day goes before it.
#include "engine/core/Component.h"

namespace ZT {
class UIDataDictionary;
}

class ContextualEventButton : public engine::Component {
public:
    void ShowDialog();
    void OnEnable() override;

private:
    engine::Task WaitForEnd(double end);
    engine::Ref<ZT::UIDataDictionary> m_dd;
    static const bool g_described;
};
