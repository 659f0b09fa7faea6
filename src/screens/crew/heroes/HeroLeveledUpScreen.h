#pragma once
// Says goodbye to those who teach, lets the hero learn, and turns the wheel that gives more. Init shows what will come; Confirm does it.
//
// The wheel's position is counted in whole turns. It falls while the wheel runs.
#include "engine/core/Event.h"
#include "engine/core/Task.h"
#include "engine/core/Vectors.h"
#include "player/roster/RosterData.h"
#include "ui/screens/SingletonFEScreen.h"
#include <string>
#include <vector>

class LevelUpHeroLogic;
class TransactionLogic;
namespace engine {
class ClipPlayer;
class Graph;
class SceneObject;
class Transform;
}
namespace ZT {
class Variables;
class UITweener;
}

class HeroLeveledUpScreen : public ZT::SingletonFEScreen<HeroLeveledUpScreen> {
public:
    static constexpr const char* OPENED_BY = "ON_LEVEL_UP";
    bool CanCancel = true; // a lesson takes it away for one level-up

    void Init(RosterData::HeroPtr heroData, const RosterData::Heroes& feeders, bool hasXpBuff, bool hasSpecialChanceBuff);
    void Confirm();
    void OnSkip();
    void OnExitScreen();
    void OnBackButton();                                                                                 // what a press would do now
    void OverrideExitAction(engine::Action<> callback) { m_exitOverrideCallback = std::move(callback); } // once
    void FeedHero();                                                                                     // the next one has taught
    void UpdateStats();
    void AcceptBonus();

    // The wheel
    void RerollBonusGems();
    void RerollBonusAdvert();
    void UpdateHeroWithBonusXp();

    void Awake() override;

private:
    void OnTransitionInStarted();
    void ShowGems();
    void ShowChanges();
    void PlaceFeeders();
    bool IsBuffStillThere(bool& isWanted, eClanBuffType buff);
    engine::Task FeedHeroes();
    engine::Task DripFeedXp(int target);
    float DripSpeed() const;
    void LogLevelUp() const;

    // HeroLeveledUpScreenWheel.cpp
    void StartWheel(const LevelUpHeroLogic& logic);
    void PopulateWheel(int lastPercent, float spinDelay);
    void SetSpinTarget();
    engine::Task SpinWheel(float spinDelay);
    engine::Task SlowDown(float position);
    void TurnTo(float position, float speed, float leastSpeed);
    void OfferChoice();
    void Reroll(int gems);
    void OnCanAffordReroll(bool canAfford);
    void OnAdvertAnswered(bool isWatched);
    void OnRerolled(TransactionLogic& logic);

    engine::Ref<engine::SceneObject> m_feederPanelRoot;
    engine::Ref<engine::ClipPlayer> m_animation; // calls FeedHero for each of them
    std::string m_heroFeedSound = "LevelUp_Whoosh", m_endSound;
    struct Panel {
        engine::Ref<ZT::Variables> m_dd;
        engine::Vector3 m_start;
    };
    std::vector<Panel> m_feederPanels;
    engine::Ref<engine::Graph> m_fsm;
    RosterData::HeroPtr m_heroData;
    RosterData::Hero m_oldHeroData, m_currentHeroData, m_upgradedHeroData; // as it was, as it is shown, and as it will be
    bool m_hasXpBuff = false, m_hasSpecialChanceBuff = false;
    float m_targetXp = 0;
    RosterData::Heroes m_feeders;
    int m_heroesFed = 0;
    engine::Action<> m_exitOverrideCallback;
    bool m_skip = false, m_isSent = false, m_hasExited = false;
    int m_heroStartLevel = 0;
    bool m_bonusWheelUnavailable = false; // the player's level is too low

    engine::Ref<engine::Transform> m_bonusWheel;
    engine::Ref<ZT::UITweener> m_wheelMarkerTween;
    float m_defaultMarkerDuration = 0;
    float m_initialSpinDelay = 1, m_spinUpTime = 0.5f, m_idleSpinTime = 0.5f, m_minSpinDown = 0.75f; // seconds, and turns
    int m_lastBonusPercent = 0, m_minBonusPercent = 0, m_initialBonus = 0, m_bonusXp = 0;
    float m_spinTarget = -1; // below 0 until the server has answered
    bool m_isLastBonusSegment = false;
    bool m_canWatchAdvert = true, m_lastRerollWasAdvert = false, m_lastAdvertWasSuccessful = true, m_isAdvertAwaited = false;
    int m_wheelRerollsFree = 0, m_numAdRerolls = 0, m_numGemRerolls = 0, m_rerollCost = 0;
    engine::TaskHandle m_feeding, m_spinning;
    static const bool g_described;
};
