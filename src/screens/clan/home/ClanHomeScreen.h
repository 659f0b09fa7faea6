#pragma once
// The player's own clan: what it is, who is in it, and a tab each for its league, its titan, its flags and its war. What a tab shows beside
// the members is a panel of its own, an IClanHomePanel somewhere below this screen. A tab without one is closed.
#include "engine/core/Value.h"
#include "player/clan/ClanData.h"
#include "ui/screens/SingletonFEScreen.h"
#include <string>
#include <vector>

namespace ZT {
class UIGridPopulator;
}

class IClanHomePanel {
public:
    virtual std::string_view Tab() const = 0;         // "Alliances", "Titan", "Buff" or "War"
    virtual void OnTabSelected() = 0;                 // it is about to be seen
    virtual void RefreshIfActive() = 0;               // the screen comes, or there is news of the clan
    virtual std::string GetPip() const { return ""; } // what waits there while another tab is open: a state of Clan/Pip

protected:
    ~IClanHomePanel() = default;
};

class ClanHomeScreen : public ZT::SingletonFEScreen<ClanHomeScreen> {
public:
    void OnMembersTab() { SetTab("Members"); }
    void OnAlliancesTab() { SetTab("Alliances"); }
    void OnTitanTab() { SetTab("Titan"); }
    void OnBuffTab() { SetTab("Buff"); }
    void OnWarTab() { SetTab("War"); }
    void SetTab(const std::string& tab);
    void OnTabSelected(const std::string& tab);
    void OnClosedClicked(); // nobody is behind that tab yet
    void OnLeaveClicked();

    // For lists that choose by name what shows a clan or a member of one
    static std::string GetClanTemplateId(const engine::Value&) { return "clan"; }
    static std::string GetClanMemberTemplateId(const engine::Value&) { return "clan_member"; }

    void Awake() override;

private:
    using ClanPtr = std::shared_ptr<ClanData>;
    void OnTransitionInStarted();
    void OnPlayerUpdated();
    bool IsOpen(std::string_view tab) const;
    void OnClanUpdated(const ClanPtr& clan);
    void Refresh();
    void ShowClan();
    void ShowWhatWaits();
    void ShowPips();
    void RefreshPanels();
    engine::Task UpdateWarFuelState();
    void OnLeaveAnswered(bool leave);
    engine::Task DoLeaveClan();

    engine::Ref<ZT::UIGridPopulator> m_memberList;
    std::vector<engine::Ref<IClanHomePanel>> m_panels;
    ClanPtr m_clanData; // as last shown
    engine::TaskHandle m_warFuelTask, m_leaveTask;
    static const bool g_described;
};
