#pragma once
// All builders are at work: gems send the one home who would finish first. Say who wants to know, then show it.
#include "engine/core/Event.h"
#include "gamedata/GameEnums.h"

class BuildersBusyDialog : public engine::Component {
public:
    // Hears once whether somebody is free now. The resource is the one whose full store led here, NUM without one.
    static void InitScreen(engine::Action<bool> callback, eResourceType resourceType);

    void OnSkipClicked();
    void OnCancelClicked();
    void OnVipClicked();

    void OnDisable() override;

private:
    static void Answer(bool isFree);
    void OnTransitionInStarted();
    void OnUpdateCurrent();
    void Refresh();
    void SendHome(int gems);
    int m_gems = 0;
    float m_refreshTimer = 0; // seconds until the price falls
    static const bool g_described;
};
