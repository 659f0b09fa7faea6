#pragma once
// All builders are at work: gems send the one home who would finish first. Whoever shows it wants to know.
#include "engine/core/Event.h"
#include "gamedata/GameEnums.h"
#include "ui/screens/SingletonFEScreen.h"

class BuildersBusyDialog : public ZT::SingletonFEScreen<BuildersBusyDialog> {
public:
    static constexpr const char* OPENED_BY = "ON_BUILDERS_BUSY";
    // Hears once whether somebody is free now. The resource is the one whose full store led here, NUM without one.
    static void InitScreen(engine::Action<bool> callback, eResourceType resourceType);

    void OnSkipClicked();
    void OnCancelClicked();
    void OnVipClicked();

    void OnDisable() override { m_callback = {}; }

private:
    void Answer(bool isFree) { std::exchange(m_callback, {})(isFree); }
    void OnTransitionInStarted();
    void OnUpdateCurrent();
    void Refresh();
    void SendHome(int gems);
    engine::Action<bool> m_callback;
    eResourceType m_resourceType = eResourceType::NUM;
    int m_gems = 0;
    float m_refreshTimer = 0; // seconds until the price falls
    static const bool g_described;
};
