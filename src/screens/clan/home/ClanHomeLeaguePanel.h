#pragma once
// Where the player's clan stands in its league, how long the season lasts, and who else is in it: a tab of the clan's home.
#include "engine/core/Component.h"
#include "player/clan/PlayerClanData.h"
#include "screens/clan/home/ClanHomeScreen.h"

class ClanHomeLeaguePanel : public engine::Component, public IClanHomePanel {
public:
    void Init() { Refresh(); }
    void Refresh();

    std::string_view Tab() const override { return "Alliances"; }
    void OnTabSelected() override { Refresh(); }
    void RefreshIfActive() override;

    void OnEnable() override;
    void OnDisable() override;

private:
    void OnLeagueUpdated(const PlayerClanData::ClanLeagueData&) { Refresh(); }
    void ShowLeague();
    engine::Task FollowSeason();
    engine::TaskHandle m_stateWait; // runs on the screen, so that it goes on behind other tabs
    static const bool g_described;
};
