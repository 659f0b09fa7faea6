#pragma once
// The hub of the game: the doors to all other screens over the player's base, with what is new behind them, and which are still locked.
#include "engine/core/Enum.h"
#include "gamedata/GameEnums.h"
#include "ui/screens/SingletonFEScreen.h"
#include <map>
#include <optional>
#include <string>
#include <vector>

class HomeScreen : public ZT::SingletonFEScreen<HomeScreen> {
public:
    enum class eButton {
        City,
        Crew,
        Inventory,
        Summon,
        Raid,
        Achievements,
        Alliance,
        Inbox,
        Chests,
        Quests,
        Goal,
        DailyReward,
        HintArrow,
        Update,
        Vip,
        BlackMarket
    };
    void Refresh();

    // Which doors the lessons leave open. It holds until it is changed, also while the screen is away.
    void SetButtonEnabled(eButton button, bool enabled);
    void SetButtonsEnabled(const std::vector<eButton>& buttons); // these, and no others
    void SetAllButtonsEnabled();

    void ShowResourceFull(eResourceType resourceType); // tells in short that there is no room for it

    void UpdateUiEnabled(); // as the developers' switch says

    void OnCampaignClicked();
    void OnAllianceClicked();
    void OnRaidClicked();
    void OnBlackMarketClicked();
    void OnQuestsClicked();
    void OnClosedClicked(); // nobody is behind that door yet
    void OnBackButton();    // closes what is open; else a second press soon after quits the game

private:
    void OnTransitionInStarted();
    void OnTransitionInFinished();
    void HandleSocialAccountConflict();
    void OnFocus();
    void OnApplicationResume();
    std::string GetQuestButtonState() const;
    void RefreshForcedUpdate();
    void RefreshGoal();
    static bool IsClanUnlocked();

    std::map<eButton, bool> m_buttonEnabled;
    std::optional<double> m_lastBackButtonTime; // since the start of the game
    static const bool g_described;
};
ENUM_NAMES(HomeScreen::eButton, City, Crew, Inventory, Summon, Raid, Achievements, Alliance, Inbox, Chests, Quests, Goal, DailyReward,
           HintArrow, Update, Vip, BlackMarket)
