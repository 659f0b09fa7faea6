#pragma once
// Chooses who teaches a hero, and shows what comes of it. Those who teach leave the crew. Nothing is spent here: HeroLeveledUpScreen does that.
#include "engine/core/Value.h"
#include "player/roster/RosterData.h"
#include "ui/screens/SingletonFEScreen.h"

class HeroSortOrderWidget;
namespace ZT {
class Variables;
class UIGridPopulator;
}

class HeroLevelUpScreen : public ZT::SingletonFEScreen<HeroLevelUpScreen> {
public:
    static constexpr const char* OPENED_BY = "ON_LEVEL_UP_HERO";
    static constexpr size_t MAX_FEEDERS = 10;
    // Only the first two answer when they are pressed.
    enum class eHeroState { SELECTED, AVAILABLE, IN_TEAM, MAX_FEEDERS, MAX_LEVEL, IN_WAR_TEAM, LOCKED };
    using Dictionary = engine::Ref<ZT::Variables>; // of what was pressed
    RosterData::Heroes RosterHeroes;               // as they are listed: all but the one who learns

    void Init(RosterData::HeroPtr heroData);
    void OnHeroSelect(Dictionary dd);
    void OnLevelUp();
    void OnCallSomebody(); // when nobody is free to teach
    void OnExitScreen();
    bool IsHeroSelected(int index) const; // in the list
    eHeroState GetHeroState(int index) const;
    static int GetSpecialIncreaseChance(const RosterData::Hero& hero, const RosterData::Heroes& feeders); // percent, may be above 100
    static int GetFeederXp(const RosterData::Hero& hero, const RosterData::Heroes& feeders);
    static bool CanTeach(const RosterData::Hero& hero) { return !WhatKeeps(hero); }
    // How likely a better special is, and what the clan's buffs add to that and to the experience.
    static void ShowChances(ZT::Variables& dd, const RosterData::Hero& hero, const RosterData::Heroes& feeders, bool hasXpBuff,
                            bool hasSpecialChanceBuff);

    void Awake() override;
    void Update() override;

private:
    void OnTransitionInStarted();
    void RefreshHeroList();
    engine::Value Describe(const RosterData::HeroPtr& hero) const;
    static std::optional<eHeroState> WhatKeeps(const RosterData::Hero& hero); // in the crew, whoever is taught
    eHeroState FindState(const RosterData::HeroPtr& hero) const;
    void UpdateStates();
    void ShowLesson();
    void ShowGains();
    void ShowSeats();
    void ShowBar();
    bool IsCapped() const; // nothing is left to learn
    bool IsSelected(const RosterData::HeroPtr& hero) const;
    void ConfirmLevelUp();
    void OnCanAfford(bool canAfford);
    engine::Ref<ZT::UIGridPopulator> m_heroPopulator;
    engine::Ref<HeroSortOrderWidget> m_sortPopup;
    RosterData::Heroes m_selectedHeroes; // in the order in which they were chosen
    RosterData::HeroPtr m_heroData;
    float m_xpDelta = 0, m_targetXpDelta = 0; // the bar's level, with its fraction, and where it is going
    bool m_canAfford = false, m_willBeMaxLevel = false;
    bool m_hasXpBuff = false, m_hasSpecialChanceBuff = false; // from the clan
    engine::Value m_heroDicts;                                // what the list shows
    static const bool g_described;
};
ENUM_NAMES(HeroLevelUpScreen::eHeroState, SELECTED, AVAILABLE, IN_TEAM, MAX_FEEDERS, MAX_LEVEL, IN_WAR_TEAM, LOCKED)
