#pragma once
// Shows whom a summon has brought, one after the other. The graph on the object below it leads through the moments: it calls
// WaitForTransaction to begin with, and HeroFinished whenever somebody has been seen. It gets "ON_START_FLOW", "ON_NEXT_HERO", "ON_HOTM" for
// the hero of the month, "ON_SHOW_CLAIM" at the end, and its variable "skip" when the player is in a hurry.
#include "engine/core/Event.h"
#include "engine/core/Task.h"
#include "player/roster/RosterData.h"
#include "ui/screens/SingletonFEScreen.h"
#include <memory>
#include <vector>

class SummonHeroLogic;
namespace engine {
class Graph;
class Value;
}

class SummonRevealScreen : public ZT::SingletonFEScreen<SummonRevealScreen> {
public:
    struct Item { // one of the two
        RosterData::HeroPtr m_hero;
        RosterData::CarPtr m_car;
    };
    engine::Action<> m_exitOverrideCallback; // once, in place of the way on

    void SetLogic(std::shared_ptr<SummonHeroLogic> logic);
    void OverrideExitAction(engine::Action<> callback) { m_exitOverrideCallback = std::move(callback); }
    void WaitForTransaction();
    void HeroFinished();
    void OnSkip();
    void OnClaim();
    void OnBackButton(); // hurries, and leaves once everybody has been seen

    void Awake() override;

private:
    void OnTransitionInFinished();
    engine::Task WaitForHeroes();
    engine::Value Describe(const Item& item) const;
    void ShowNextHero(std::string_view eventName);

    engine::Ref<engine::Graph> m_fsm;
    std::shared_ptr<SummonHeroLogic> m_logic;
    std::vector<Item> m_items;       // still to be shown
    RosterData::Heroes m_hotmHeroes; // after all others
    bool m_shownHeroOfTheMonth = false;
    engine::TaskHandle m_waiting;
    static const bool g_described;
};
