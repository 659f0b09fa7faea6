#pragma once
// Before a mission: where it is, who waits there, and a hint. Leads on to the team.
#include "ui/screens/SingletonFEScreen.h"
#include <vector>

namespace ZT {
class UIDataDictionary;
}

class EnemiesScreen : public ZT::SingletonFEScreen<EnemiesScreen> {
public:
    void ZoomOnNextTransition();
    void OnExitScreen();
    void OnBack();

    void Awake() override;

private:
    void OnTransitionInStarted();
    void OnTransitionFinished();
    engine::Ref<ZT::UIDataDictionary> m_dd;
    static const bool g_described;
};
