#pragma once
// After a mission: how it went, its stars and what was won. Leads on, or back to the same mission.
#include "engine/core/Enum.h"
#include "ui/screens/SingletonFEScreen.h"

class MissionController;

class ResultsScreen : public ZT::SingletonFEScreen<ResultsScreen> {
public:
    enum class eState { BuffHeroes, Rewards };

    bool ShowReplay = true, ShowGiveUp = true, ShowNext = true; // lessons take them away
    void OfferNext();

    void OnBuffXpShown() { ShowRewards(); }
    void OnSkipRewardTransition();
    void OnResourcesTransitioned() {}
    void OnReplayMissionClicked();
    void OnNext();

private:
    void OnTransitionInStarted();
    void ShowCampaignMission(const MissionController& mission);
    void ShowQuestMission(const MissionController& mission);
    void ShowStars(const engine::Value& stars);
    void ShowWinnings();
    void ShowLoser();
    void ShowRewards();
    void SetState(eState state);
    eState m_state = eState::BuffHeroes;
    static const bool g_described;
};
ENUM_NAMES(ResultsScreen::eState, BuffHeroes, Rewards)
