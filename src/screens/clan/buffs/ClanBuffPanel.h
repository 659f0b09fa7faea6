#pragma once
// The clan's flags, a tab of its home: how many the player holds, and what each of the three banks gives for them.
#include "engine/core/Component.h"
#include "screens/clan/home/ClanHomeScreen.h"

class ClanBuffItem;

class ClanBuffPanel : public engine::Component, public IClanHomePanel {
public:
    void ResourcesUpdated();

    std::string_view Tab() const override { return "Buff"; }
    void OnTabSelected() override {}
    void RefreshIfActive() override;
    std::string GetPip() const override;

    void OnEnable() override;
    void OnDisable() override;

private:
    engine::Task WaitForBuffs(double enableTime);
    engine::TaskHandle m_wait;
    static const bool g_described;
};
