#pragma once
// After a lost mission: what helps against the next defeat. Only what the player can do at once is offered.
#include "ui/screens/SingletonFEScreen.h"

class MissionFailedTipsDialog : public ZT::SingletonFEScreen<MissionFailedTipsDialog> {
public:
    void OnTransitionInStarted();
    void OnBack();
    void OnSummon();
    void OnLevelUp();

private:
    static const bool g_described;
};
