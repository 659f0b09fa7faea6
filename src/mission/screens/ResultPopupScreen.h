#pragma once
// Says for a moment how a mission ended.
#include "ui/screens/SingletonFEScreen.h"

class ResultPopupScreen : public ZT::SingletonFEScreen<ResultPopupScreen> {
public:
    void ShowBusy();    // while the results are on their way
    void ShowRewards(); // where no results follow

private:
    void OnTransitionInStarted();
    void ShowCrew();                // those who were hurt too much look like it
    engine::Task FillBag(int loot); // with what was won
    static const bool g_described;
};
