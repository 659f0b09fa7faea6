#pragma once
// The card of a hero, a car, or a hero in a car: what they can do, and the ways to make them better. Whoever opens it says whom it is about:
//
//     HeroCardScreen::Open(hero, car, HeroCardScreen::eMode::NORMAL);
//
// It also shows records that nobody owns: what a summon can bring, or the team of a rival. What changes in the roster it shows by itself.
#include "engine/core/Event.h"
#include "player/roster/RosterData.h"
#include "ui/screens/SingletonFEScreen.h"
#include <memory>
#include <string>

namespace ZT {
class FEScreen;
}

class HeroCardScreen : public ZT::SingletonFEScreen<HeroCardScreen> {
public:
    static constexpr const char* OPENED_BY = "ON_HERO_CARD";
    enum class eMode { NORMAL, VIEW_ONLY }; // the second one changes nothing
    // Both together; the hero alone, or what the car adds to it; one that has no other.
    enum class eCardState { COMBINED, HERO, RIDE, HERO_ONLY, RIDE_ONLY };
    engine::Action<> m_exitOverrideCallback; // once, in place of the way back
    RosterData::HeroPtr m_heroData;
    RosterData::CarPtr m_carData;

    // A hero of the player without a car gets that of its first team.
    void Init(RosterData::HeroPtr heroData, RosterData::CarPtr carData = nullptr, eMode mode = eMode::VIEW_ONLY, bool carFirst = false);
    void Greet(size_t others); // after Open: it is somebody new, and as many others wait behind
    void SetCardState(const std::string& cardState);
    eCardState CardState() const { return m_cardState; }
    void Refresh(); // they have changed: at once, or when it comes in again
    void OverrideExitAction(engine::Action<> callback) { m_exitOverrideCallback = std::move(callback); }
    void OnExitScreen();
    void OnSkipOthers(); // they need no greeting
    void OnLevelUp();
    void OnAscend();
    void OnEquipment(); // what the hero wears
    void ToggleLocked();

    void Awake() override;

private:
    void OnTransitionInStarted();
    const char* TellPlace() const;
    bool IsAboutCar() const { return m_cardState == eCardState::RIDE || m_cardState == eCardState::RIDE_ONLY; }
    bool IsCategoryMatched() const;
    void ShowHero();
    void ShowCar();
    std::string DescribeBuffs(int& activeBuffs) const;
    template <class T> void ShowSubject(const T& subject, int teamCost);
    void ShowStats();
    const char* WhatComesNext() const;
    engine::Ref<ZT::FEScreen> m_screen;
    eCardState m_cardState = eCardState::COMBINED;
    bool m_refresh = false;
    static const bool g_described;
};
ENUM_NAMES(HeroCardScreen::eCardState, COMBINED, HERO, RIDE, HERO_ONLY, RIDE_ONLY)
