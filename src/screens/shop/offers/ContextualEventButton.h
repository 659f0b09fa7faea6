#pragma once
// The way from home to what the city celebrates now, or to the clan's league in the last hours of its season. The reward of the day goes before
// both.
#include "engine/core/Component.h"

namespace ZT {
class Variables;
}

class ContextualEventButton : public engine::Component {
public:
    void ShowDialog();
    void OnEnable() override;

private:
    bool ShowSeasonEnd();
    bool ShowEvent();
    engine::Task WaitForEnd(double end);
    engine::Ref<ZT::Variables> m_dd;
    bool m_isClanSeason = false;
    static const bool g_described;
};
