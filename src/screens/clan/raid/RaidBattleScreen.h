#pragma once
// Whom one is about to raid, and with which team: another opponent costs cash, another team a swipe. Whoever wants revenge says on whom:
//
//     RaidBattleScreen::Open(raid);
#include "player/versus/PlayerRaidData.h"
#include "ui/screens/SingletonFEScreen.h"
#include <optional>
#include <vector>

class TransactionLogic;
namespace ZT {
class ScrollSnapRect;
class Variables;
class UIGridPopulator;
}

class RaidBattleScreen : public ZT::SingletonFEScreen<RaidBattleScreen> {
public:
    static constexpr const char* OPENED_BY = "ON_REVENGE";
    using Dictionary = engine::Ref<ZT::Variables>; // of what was pressed

    static void InitScreen(const PlayerRaidData::RaidHistory& history) { Instance()->m_history = history; }
    static void ShowPlayer(ZT::Variables& dd); // who, and where he stands in the raids
    bool CheckForOpponentTimeout = false;      // who was found a while ago is out again by now

    void OnNewTeamSelected(int teamIndex);
    void OnRerollClicked() { GetNewOpponent(true); }
    void OnAttackClicked();
    void OnEditTeam();
    void ShowHeroCard(Dictionary dd); // of the opponent's team

    void Update() override;

private:
    void OnTransitionInStarted();
    void OnTransitionOutStarted() { m_currentTeam = -1; }
    void CoverButtons();

    // The opponent
    void FindOpponent();
    void GetRevengeOpponent();
    void GetNewOpponent(bool reroll);
    void SendGetOpponent(bool reroll);
    void GetOpponentCallback(TransactionLogic&) { ShowOpponent(); }
    void ShowOpponent();

    // The own side
    void UpdateFuelState();
    void RefreshTeamList();
    bool HasFuel() const;
    void StartRaid(const std::string& teamId, const RosterData::Heroes& team);
    void WinAgainstNobody(const std::string& teamId);

    std::optional<PlayerRaidData::RaidHistory> m_history; // whose attacker is to be visited next
    engine::Ref<ZT::ScrollSnapRect> m_pageSnapper;
    engine::Ref<ZT::UIGridPopulator> m_teamGrid;
    bool m_isOpponentThere = false, m_hasAttacked = false;
    double m_coveredUntil = 0;              // 0 when the buttons are free
    std::vector<engine::Value> m_teamDicts; // what the pages show
    int m_currentTeam = -1;                 // -1 while the screen isn't shown
    static const bool g_described;
};
