#pragma once
// The clan's war, a tab of the clan's home: where it stands, whether the player takes part and with whom, and the ways that lead on.
#include "engine/core/Component.h"
#include "player/versus/WarData.h"
#include "screens/clan/home/ClanHomeScreen.h"

class ClanHomeWarPanel : public engine::Component, public IClanHomePanel {
public:
    static void ShowClans(ZT::Variables& dd); // names and signs of both

    void Init();
    void Refresh();

    void OnPlayerOptedIn();
    void OnPlayerOptedOut();
    void OnEditTeam();
    void OnAttack(); // to the map
    void OnLeaderboard();
    void OnCollectChestRewards();

    std::string_view Tab() const override { return "War"; }
    void OnTabSelected() override { Init(); }
    void RefreshIfActive() override;
    std::string GetPip() const override;

    void OnEnable() override;
    void OnDisable() override;
    void Update() override;

private:
    void OnWarPlayerUpdated(const WarData::WarPlayer& player);
    void ShowEntry();
    void ShowChest();
    void ShowTeam();
    void ShowSides();
    void RefreshWarFuel();

    std::shared_ptr<WarData::Team> m_team = std::make_shared<WarData::Team>(); // that guards the garage
    double m_fuelRefreshTime = 0;                                              // server time; 0 for never
    static const bool g_described;
};

// Elsewhere it tells that a chest is there, or that there are attacks left.
class WarBreadcrumbWidget : public engine::Component {
public:
    static const char* GetState(); // a state of Clan/Breadcrumb

private:
    void OnEnable() override;
    static const bool g_described;
};
