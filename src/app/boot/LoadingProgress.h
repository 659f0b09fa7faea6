#pragma once
// The loading screen's bar: how many of the steps that were counted for such a load are done. It only moves forward, a little behind them.
#include "engine/core/Component.h"

namespace engine {
class Label;
class Slider;
}

class LoadingProgress : public engine::Component {
public:
    void OnEnable() override;
    void Update() override;
    void OnTransitionOutStarted(); // whoever waited sees it full

private:
    void Show(float part);
    engine::Ref<engine::Slider> m_bar;
    engine::Ref<engine::Label> m_percent, m_hint;
    int m_stepsBefore = 0, m_steps = 1;
    static const bool g_described;
};
