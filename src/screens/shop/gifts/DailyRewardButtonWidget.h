#pragma once
// The way from home to the reward of the day: whether there is one, and when it can be collected.
#include "engine/core/Component.h"

namespace ZT {
class Variables;
}

class DailyRewardButtonWidget : public engine::Component {
public:
    void Refresh();
    void OnClicked();

    void Awake() override;
    void OnEnable() override;

private:
    engine::Task WaitForReward(double collectTime);
    engine::Ref<ZT::Variables> m_dd;
    engine::TaskHandle m_wait;
    static const bool g_described;
};
