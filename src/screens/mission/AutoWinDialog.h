#pragma once
// Wins a mission of the campaign that was won before, as often as the player wants, for loot tickets and fuel.
#include "engine/core/Component.h"

namespace ZT {
class Variables;
}

class AutoWinDialog : public engine::Component {
public:
    void IncreaseCount();
    void DecreaseCount();
    void Confirm();
    void Back();

    void Awake() override;

private:
    void OnTransitionInStarted();
    void ShowCount();
    void ShowAffordability();
    engine::Ref<ZT::Variables> m_dd;
    int m_count = 1, m_fuelCostPerRun = 0;
    bool m_maxFuelReached = false;
    static const bool g_described;
};
