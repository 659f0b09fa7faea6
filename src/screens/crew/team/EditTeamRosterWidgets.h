/*
 * Declares the two kinds of row that a team is filled from, one for heroes and one for cars, built
 * alike. The grid hands a row its data through OnInitItem, and on destruction the row passes an
 * empty pointer to its own setter.
 */
#pragma once
// Heroes and cars in the lists of the team screen.
#include "screens/crew/team/EditTeamScreen.h"
#include "ui/lists/IGridPopulatorItem.h"

class EditTeamRosterHeroWidget : public engine::Component, public ZT::IGridPopulatorItem {
public:
    void OnInitItem(const engine::Value& data) override;
    void Refresh(); // whether it is chosen, or can't be
    void ShowHeroCard();
    void SelectReplacement();
    void OnDestroy() override { SetHero({}); }

private:
    void SetHero(std::shared_ptr<EditTeamScreen::RosterHero> hero);
    const char* WhyUnavailable(bool isSelected) const;
    engine::Ref<ZT::Variables> m_dd;
    // Shared ownership keeps this hero alive for the row even if the screen drops it.
    std::shared_ptr<EditTeamScreen::RosterHero> m_hero;
    static const bool g_described;
};

class EditTeamRosterCarWidget : public engine::Component, public ZT::IGridPopulatorItem {
public:
    void OnInitItem(const engine::Value& data) override;
    void Refresh();
    void ShowHeroCard();
    void SelectReplacement();
    void OnDestroy() override { SetCar({}); }

private:
    void SetCar(std::shared_ptr<EditTeamScreen::RosterCar> car);
    engine::Ref<ZT::Variables> m_dd;
    std::shared_ptr<EditTeamScreen::RosterCar> m_car;
    static const bool g_described;
};
