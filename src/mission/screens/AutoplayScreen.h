#pragma once
// Lies over a battle: lets it play by itself, and leads out of it after a question.
#include "ui/screens/SingletonFEScreen.h"

class AutoplayScreen : public ZT::SingletonFEScreen<AutoplayScreen> {
public:
    void ToggleAutoplay();
    void QuitMission(); // asks first
    void UpdateUiEnabled();
    void OnBackButton();

    void OnDisable() override;

private:
    void OnTransitionInStarted() { UpdateUiEnabled(); }
    void OnQuitAnswered(bool yes);
    engine::Task CloseQuitDialogWhenMissionFinished();

    engine::TaskHandle m_closeQuitDialogWhenMissionFinished;
    bool m_showQuit = false;
    static const bool g_described;
};
