#pragma once
// All heroes, cars and equipment of the player, on a tab each. A press opens a card, or what makes one better while the player chooses that.
#include "engine/core/Value.h"
#include "player/roster/RosterData.h"
#include "ui/screens/SingletonFEScreen.h"
#include <string>

class HeroSortOrderWidget;
namespace ZT {
class Variables;
class UIGridPopulator;
class UIMultiGridTypePopulator;
}

class RosterScreen : public ZT::SingletonFEScreen<RosterScreen> {
public:
    enum class eSelectMode { SELECT_CARD, LEVEL_UP };
    enum class eCardMode { HEROES, CARS, ITEMS };
    using Dictionary = engine::Ref<ZT::Variables>; // of what was pressed

    void OnTabSelected(const std::string& tab);
    void OnHeroesTab() { OnTabSelected("HEROES"); }
    void OnCarsTab() { OnTabSelected("CARS"); }
    void OnItemsTab() { OnTabSelected("ITEMS"); }
    void Refresh(); // the tab on show; what is new on it counts as seen
    void OnHeroSelect(Dictionary item);
    void OnCarSelect(const RosterData::CarPtr& car);
    void OnItemSelect(Dictionary item);
    void OnSelectModeLevelUp() { SetSelectMode(eSelectMode::LEVEL_UP); }
    void OnSelectModeCard() { SetSelectMode(eSelectMode::SELECT_CARD); }
    void OnEditTeam();
    void OnCallSomebody();
    void OnExitScreen();

    void Awake() override;

private:
    void OnTransitionInStarted();
    void SetSelectMode(eSelectMode mode);
    void ShowHeroes();
    void ShowCars();
    void ShowItems();
    static engine::Value Describe(const RosterData::Hero& hero);
    engine::Ref<ZT::UIMultiGridTypePopulator> m_gridPopulator;
    engine::Ref<ZT::UIGridPopulator> m_carGridPopulator, m_itemGridPopulator;
    engine::Ref<HeroSortOrderWidget> m_sortPopup; // of heroes and cars
    eSelectMode m_selectMode = eSelectMode::SELECT_CARD;
    bool m_beginsAtTop = false; // its lists, when it is entered anew: who comes back from a card finds his place
    eCardMode m_cardMode = eCardMode::HEROES;
    static const bool g_described;
};
ENUM_NAMES(RosterScreen::eSelectMode, SELECT_CARD, LEVEL_UP)
ENUM_NAMES(RosterScreen::eCardMode, HEROES, CARS, ITEMS)
