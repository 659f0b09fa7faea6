#pragma once
// Says for a moment how a mission ended.
#include "ui/screens/SingletonFEScreen.h"

namespace ZT {
class UIDataDictionary;
}

class ResultPopupScreen : public ZT::SingletonFEScreen<ResultPopupScreen> {
public:
    void ShowBusy(); // while the results are on their way

    void Awake() override;

private:
    void OnTransitionInStarted();
    void ShowCrew(); // those who were hurt too much look like it
    engine::Ref<ZT::UIDataDictionary> m_dd;
    static const bool g_described;
};
