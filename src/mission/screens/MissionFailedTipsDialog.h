#pragma once
// After a lost mission: what helps against the next defeat.
#include "ui/screens/SingletonFEScreen.h"

class MissionFailedTipsDialog : public ZT::SingletonFEScreen<MissionFailedTipsDialog> {
public:
    void OnBack();
    void OnSummon();
    void OnLevelUp();

private:
    static const bool g_described;
};
