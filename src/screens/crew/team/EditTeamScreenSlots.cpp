// The places of the team on show: what is chosen, who stands there, and how all of it looks.
#include "engine/core/World.h"
#include "engine/ui/canvas/RectTransform.h"
#include "engine/ui/widgets/Notice.h"
#include "foundation/lists/ListExtensions.h"
#include "foundation/text/Localization.h"
#include "foundation/text/StringUtils.h"
#include "gamedata/heroes/LevelingParams.h"
#include "gamedata/missions/BattleItemParams.h"
#include "mission/MissionController.h"
#include "player/PlayerResources.h"
#include "player/roster/RosterData.h"
#include "player/WhoPlays.h"
#include "screens/crew/heroes/HeroCardScreen.h"
#include "screens/crew/heroes/HeroTile.h"
#include "screens/crew/team/EditTeamScreen.h"
#include "ui/dd/Variables.h"
#include "ui/lists/UIGridPopulator.h"
#include "ui/scrolling/ScrollSnapRect.h"
#include "ui/shared/PopupDescriptionWidget.h"

using engine::RectTransform, engine::Value, ZT::Localization;
using BattleItem = BattleItemParams::BattleItemDefinition;

// Keeps track of which place of the current team is chosen, changes the hero, car or item there,
// and writes what is to be seen into the variables of m_dd. A chosen place is an index, with -1
// for none, and it must be set before the redraw that reads it. Changes to heroes and cars swap
// the id in the team first, then signal the place and the list entries concerned, and end with
// ShowCurrentTeamStats. That method sums up the team and then calls ShowAdvice, which looks for
// free places and stronger heroes and so sees the team as it has just become.
static constexpr float EDGE = 16; // beside a description

static RosterData& Roster() { return *PlayerData::GetRoster(); }
static int Held(eResourceType item) { return PlayerData::GetResources()->GetResource(item); }
// A missing dictionary or index gives -1, the value for nothing chosen, which is why
// SelectHero({}) takes the choice back.
static int PlaceOf(const EditTeamScreen::Dictionary& dd) { return dd ? dd->GetInt("index", -1) : -1; }
// Item places are read from the name of the dictionary, not from its index variable, and dd must
// not be null here.
static size_t ItemPlaceOf(const EditTeamScreen::Dictionary& dd) { return size_t(Value(dd->Name()).ToInt32()); }

static auto FindItem(eResourceType id) { return FindRow(BattleItemParams::Instance()->m_items, &BattleItem::m_id, id); }

// What is chosen

std::string EditTeamScreen::SelectedHeroId() const { return m_selectedHero < 0 ? "" : GetHeroInCurrentTeam(m_selectedHero); }
std::string EditTeamScreen::SelectedCarForHero() const { return m_selectedHero < 0 ? "" : GetCarInCurrentTeam(m_selectedHero); }
std::string EditTeamScreen::SelectedCarId() const { return m_selectedCarSlot < 0 ? "" : GetCarInCurrentTeam(m_selectedCarSlot); }
std::string EditTeamScreen::SelectedHeroForCar() const { return m_selectedCarSlot < 0 ? "" : GetHeroInCurrentTeam(m_selectedCarSlot); }

// Moves the choice to another hero place, or to none. Both the old and the new place are
// signalled, after m_selectedHero has changed, so that each is drawn in its new state.
void EditTeamScreen::SelectHero(Dictionary dd)
{
    m_selectedItemSlot = -1;
    if (std::exchange(m_selectedCarSlot, -1) >= 0) UpdateCars(); // its ring goes
    const int previous = std::exchange(m_selectedHero, PlaceOf(dd));
    if (previous >= 0) CurrentTeam()->m_heroUpdated(previous);
    if (m_selectedHero >= 0) CurrentTeam()->m_heroUpdated(m_selectedHero);
    UpdateEditMode();
    // The list is built and sorted when nothing was chosen before. Moving from one place to
    // another renews just the two heroes concerned, so the list keeps its order under the player's
    // finger.
    if (previous < 0) return RefreshHeroSelectList();
    if (m_selectedHero < 0) return;
    UpdateRosterHero(GetHeroInCurrentTeam(previous));
    UpdateRosterHero(GetHeroInCurrentTeam(m_selectedHero));
}

void EditTeamScreen::UnselectHero()
{
    // Cleared before the two updates, which read these indexes to decide what is selected.
    // SelectHero({}) then takes back the hero and sets the edit mode.
    m_selectedItemSlot = m_selectedCarSlot = -1;
    UpdateEquippedItems();
    UpdateCars();
    SelectHero({});
}

void EditTeamScreen::SelectCar(Dictionary dd)
{
    if (const int previous = std::exchange(m_selectedHero, -1); previous >= 0) CurrentTeam()->m_heroUpdated(previous);
    m_selectedItemSlot = -1;
    m_selectedCarSlot = PlaceOf(dd);
    UpdateCars();
    UpdateEditMode();
    // Built anew for each place, since the cars offered depend on the element of the hero who sits
    // there.
    if (m_selectedCarSlot >= 0) RefreshCarSelectList();
}

void EditTeamScreen::UpdateEditMode()
{
    // A hero goes before an item and an item before a car. OnRemoveChosen asks in the same order,
    // so what it removes is what edit_mode names; keep the two alike.
    m_dd->SetVariable("edit_mode", m_selectedHero >= 0       ? "hero"
                                   : m_selectedItemSlot >= 0 ? "item"
                                   : m_selectedCarSlot >= 0  ? "car"
                                                             : "off");
    m_dd->SetVariable("below_team", IsInEditMode() ? "LIST" : m_itemsEnabled ? "ITEMS" : "NOTHING"); // which makes room for it
    // Choosing a hero or a car turns this off, while choosing an item leaves it on.
    m_dd->SetVariable("items_enabled", m_itemsEnabled && m_selectedHero < 0 && m_selectedCarSlot < 0);
    ShowQuestion();
}

void EditTeamScreen::ShowQuestion()
{
    if (!IsInEditMode()) return;
    // In edit mode with neither hero nor item chosen, the question is about a car.
    const bool isCar = m_selectedHero < 0 && m_selectedItemSlot < 0;
    // No hero is found when the chosen place is empty, and the question is then about a free seat.
    const auto hero = Roster().GetHero(isCar ? SelectedHeroForCar() : SelectedHeroId());
    if (m_selectedHero < 0 && !isCar)
        m_dd->SetVariable("question", "TEXT_WhatComesAlong");
    else if (hero)
        m_dd->SetVariable("question", Localization::Format(isCar ? "TEXT_WhichCarForX" : "TEXT_WhoTakesSeatOfX", hero->GetName()));
    else
        m_dd->SetVariable("question", "TEXT_WhoTakesFreeSeat");
}

// Heroes and cars

void EditTeamScreen::SelectReplacement(const RosterData::Hero& hero)
{
    if (m_selectedHero >= 0) PutHero(m_selectedHero, hero);
}

void EditTeamScreen::PutHero(int place, const RosterData::Hero& hero)
{
    Team& team = *CurrentTeam();
    const std::string previous = std::exchange(team.m_heroes[size_t(place)], hero.m_id);
    const auto left = Roster().GetHero(previous);
    // A hero of the same element takes over the car. When a blue one replaces a red one, or the
    // place was empty, the place gets the strongest blue car that the team does not use yet, or
    // none.
    const bool keepsCar = left && left->GetElement() == hero.GetElement();
    if (!keepsCar) {
        RosterData::Cars cars = Roster().GetAllCars(RosterData::eSortOrder::NONE, hero.GetElement());
        std::erase_if(cars, [&](const RosterData::CarPtr& car) { return IsCarInCurrentTeam(car->m_id); });
        // The empty list is caught first, as there would be no car to take an id from.
        team.m_cars[size_t(place)] = cars.empty() ? "" : ZT::ListExtensions::GetMax(cars, &RosterData::Car::GetPower)->m_id;
    }
    team.m_heroUpdated(place);
    // Both the one who leaves and the one who comes get new marks. After an empty place, previous
    // is empty and UpdateRoster ignores it.
    UpdateRosterHero(previous);
    UpdateRosterHero(hero.m_id);
    if (!keepsCar) UpdateCars();
    ShowCurrentTeamStats();
}

void EditTeamScreen::SelectReplacement(const RosterData::Car& car)
{
    if (m_selectedCarSlot < 0) return;
    ChangeCar(m_selectedCarSlot, car.m_id);
}

void EditTeamScreen::RemoveCar(Dictionary dd) { ChangeCar(PlaceOf(dd), ""); }

// An empty uid takes the car away; RemoveCar and OnRemoveChosen use it that way.
void EditTeamScreen::ChangeCar(int place, const std::string& uid)
{
    Team& team = *CurrentTeam();
    // The place is checked by at(), so a -1 from a dictionary without an index fails here, before
    // anything has changed.
    const std::string previous = std::exchange(team.m_cars.at(size_t(place)), uid);
    team.m_heroUpdated(place);
    UpdateCars();
    UpdateRosterCar(previous);
    UpdateRosterCar(uid);
    ShowCurrentTeamStats();
}

void EditTeamScreen::RemoveHero(Dictionary dd) { ClearHero(PlaceOf(dd)); }

// The car leaves together with its hero, so no car is left in a place without a driver.
void EditTeamScreen::ClearHero(int place)
{
    Team& team = *CurrentTeam();
    const std::string previous = std::exchange(team.m_heroes.at(size_t(place)), "");
    const bool hadCar = !std::exchange(team.m_cars[size_t(place)], "").empty();
    team.m_heroUpdated(place);
    UpdateRosterHero(previous);
    if (hadCar) UpdateCars();
    ShowCurrentTeamStats();
}

void EditTeamScreen::UpdateCars()
{
    const Team& team = *CurrentTeam();
    // The list is made once, and later calls write into the same entries.
    if (m_equippedCarsDict.IsNull()) {
        m_equippedCarsDict = Value::NewList();
        for (int i = 0; i < RosterData::MAX_TEAM_SIZE; ++i) m_equippedCarsDict.Add(Value::NewObject({{"index", i}}));
    }
    for (int i = 0; i < RosterData::MAX_TEAM_SIZE; ++i) {
        const Value& place = m_equippedCarsDict[size_t(i)];
        const auto hero = Roster().GetHero(team.m_heroes[size_t(i)]);
        const auto car = Roster().GetCar(team.m_cars[size_t(i)]);
        place.Set("is_selected", i == m_selectedCarSlot);
        place.Set("has_car", bool(car));
        place.Set("has_hero", bool(hero));
        // An empty place keeps the fields of its former car, so has_car has to be read before the
        // others.
        if (!car) continue;
        HeroTile::Fill(place, *car);
        place.Set("is_matching_category", HeroTile::IsMatchingCategory(hero.get(), car.get()));
    }
    m_dd->SetVariable("cars", m_equippedCarsDict);
}

// Places that are empty or hold an unknown hero cost nothing, and cars don't count. Heroes costing
// 10 and 12 make 22, whatever they drive.
int EditTeamScreen::GetTeamCost(const Team& team)
{
    int cost = 0;
    for (const std::string& uid : team.m_heroes)
        if (const auto hero = Roster().GetHero(uid)) cost += hero->GetTeamCost();
    return cost;
}

void EditTeamScreen::ShowCurrentTeamStats()
{
    const Team& team = *CurrentTeam();
    int power = 0;
    for (const std::string& uid : team.m_heroes)
        if (const auto hero = Roster().GetHero(uid)) power += hero->GetPower();
    for (const std::string& uid : team.m_cars)
        if (const auto car = Roster().GetCar(uid)) power += car->GetPower();
    // Must be set before ShowAdvice, because TellWhatLacks reads team_power back from m_dd. Unlike
    // the cost, the power includes the cars: heroes of 100 and 120 with one car of 30 make 250.
    m_dd->SetVariable("team_power", power);
    m_dd->SetVariable("team_cost", GetTeamCost(team));
    if (m_teams.size() > 1) m_dd->SetVariable("team_number", team.m_id);
    m_dd->SetVariable("is_defense_team", team.m_id == m_defenceTeamId);
    m_dd->SetVariable("title", m_teams.size() > 1             ? Localization::Format("TEXT_TeamNumber", team.m_id)
                               : m_mode == eMode::WAR_DEFENCE ? "TEXT_WarDefenceTeam"
                                                              : "TEXT_YourTeam");
    ShowAdvice();
    ShowQuestion();
}

// Who is free and better than the one of the same colour who has a seat, where it helps most and the team may still cost it.
EditTeamScreen::Advice EditTeamScreen::FindStronger() const
{
    const Team& team = *CurrentTeam();
    // What the team may still cost. It is negative for a team above the limit, and then only a
    // swap that saves at least the excess passes.
    const int room = LevelingParams::Instance()->GetMaxTeamCost(PlayerData::GetLevel()) - GetTeamCost(team);
    Advice advice;
    int most = 0;
    for (int place = 0; place < RosterData::MAX_TEAM_SIZE; ++place) {
        const auto hero = Roster().GetHero(team.m_heroes[size_t(place)]);
        if (!hero) continue;
        for (const RosterData::HeroPtr& other : Roster().GetHeroes()) {
            // Only the same element is considered, which also means that PutHero leaves the car
            // where it is.
            if (other->GetElement() != hero->GetElement() || !other->CanFight() || !IsAllowed(*other)) continue;
            if (IsHeroInCurrentTeam(other->m_id) || IsHeroBlocked(other->m_id)) continue;
            // Only the difference counts, because the other hero leaves. With a limit of 50 and a
            // cost of 48, room is 2: a hero costing 12 may replace one costing 10, but one costing
            // 13 may not.
            if (m_teamCostEnabled && other->GetTeamCost() - hero->GetTeamCost() > room) continue;
            const int gain = other->GetPower() - hero->GetPower();
            // Since most starts at 0, an equal or weaker hero is never advised, and of two equal
            // gains the first one found stays.
            if (gain <= most) continue;
            most = gain;
            advice = {place, other};
        }
    }
    return advice;
}

// Strength, or a colour that nobody of the team has.
std::string EditTeamScreen::TellWhatLacks() const
{
    // The hints go by urgency: a mission that is too hard, then the first colour missing in the
    // order below, and only then a general one.
    const auto& mission = MissionController::Instance()->CurrentMission;
    if (m_mode == eMode::BATTLE && mission && mission->IsTooHardFor(m_dd->GetInt("team_power")))
        return Localization::Format("TEXT_GangIsStronger", ZT::StringUtils::GetNiceNumber(mission->m_targetTeamPower));
    for (const eElement colour : {eElement::Red, eElement::Green, eElement::Blue, eElement::Yellow, eElement::Purple}) {
        if (!HasColour(*CurrentTeam(), colour))
            return Localization::Format("TEXT_NoHeroOfColourX", Localization::Get("TEXT_Colour_" + engine::EnumText(colour)));
    }
    const bool hasItems = std::ranges::any_of(BattleItemParams::Instance()->m_items, [](const auto& item) { return Held(item->m_id) > 0; });
    const bool isOnTheRoad = m_mode == eMode::BATTLE && MissionController::Instance()->CurrentCampaignMission();
    // The hint about items needs three things: the player holds some, a campaign mission is on,
    // and this screen does not offer them.
    return hasItems && isOnTheRoad && !m_itemsEnabled ? "TEXT_ItemsRideLater" : "TEXT_TapToChangeTeam";
}

void EditTeamScreen::ShowAdvice()
{
    const Team& team = *CurrentTeam();
    const Advice advice = FindStronger();
    const bool hasPlacesToFill = HasPlacesToFill();
    if (advice.m_hero) {
        // The seat has a known hero, because FindStronger skips places without one.
        const std::string leaves = Roster().GetHero(team.m_heroes[size_t(advice.m_place)])->GetName();
        m_dd->SetVariable("stronger",
                          Value::NewObject({{"id", advice.m_hero->m_defId},
                                            {"color", advice.m_hero->GetElement()},
                                            {"title", Localization::Format("TEXT_XIsStrongerThanY", advice.m_hero->GetName(), leaves)}}));
    }
    // With three empty places that can be filled the advice is held back; with two it is shown.
    const bool isNearlyEmpty = hasPlacesToFill && std::ranges::count(team.m_heroes, "") > 2; // then any hero helps more
    // The variable stronger keeps its last value when there is no advice, so this one tells
    // whether it counts.
    m_dd->SetVariable("stronger_waits", advice.m_hero && !isNearlyEmpty);
    m_dd->SetVariable("how_to", hasPlacesToFill ? "TEXT_SomethingIsFree" : TellWhatLacks());
    // Free places go before a stronger hero, the same order in which OnFillOrStrengthen acts.
    m_dd->SetVariable("fill", hasPlacesToFill ? "FREE" : advice.m_hero ? "STRONGER" : "FULL");
    m_dd->SetVariable("costs_too_much", GetTeamCost(team) > LevelingParams::Instance()->GetMaxTeamCost(PlayerData::GetLevel()));
}

void EditTeamScreen::OnTakeStronger()
{
    // Looked up again rather than taken from what is shown, so it fits the team as it is now.
    if (const Advice advice = FindStronger(); advice.m_hero) PutHero(advice.m_place, *advice.m_hero);
}

void EditTeamScreen::OnFillOrStrengthen()
{
    // One press does one thing: while places can be filled, nobody is replaced.
    if (HasPlacesToFill()) return OnAutofillTeam();
    Advice advice = FindStronger();
    if (!advice.m_hero) return engine::Notice::Show(Localization::Get("TEXT_NothingToFill"));
    // The advice is sought anew after each swap, since the swap changes both the room for cost and
    // who is already seated.
    for (; advice.m_hero; advice = FindStronger()) PutHero(advice.m_place, *advice.m_hero); // each makes the team stronger, so it ends
}

// Battle items

void EditTeamScreen::OnItemClicked(Dictionary dd)
{
    // Set before UpdateEquippedItems, which marks this place and also fills the list of items to
    // choose from.
    m_selectedItemSlot = int(ItemPlaceOf(dd));
    UpdateEquippedItems();
    UpdateEditMode();
}

void EditTeamScreen::OnClearItemClicked(Dictionary dd) { ClearItem(ItemPlaceOf(dd)); }

void EditTeamScreen::ClearItem(size_t place)
{
    // NUM stands for an empty place, and SelectReplacementItem searches for it.
    CurrentTeam()->m_items.at(place) = eResourceType::NUM;
    UpdateEquippedItems();
}

void EditTeamScreen::SelectReplacementItem(Dictionary dd)
{
    if (m_selectedItemSlot < 0) return;
    std::vector<eResourceType>& items = CurrentTeam()->m_items;
    items.at(size_t(m_selectedItemSlot)) = dd->GetVariable("id", eResourceType::NUM).To<eResourceType>();
    // After a tap for place 0 with places 1 and 2 empty, the choice moves to 1. When no place is
    // free it stays, and the next tap replaces the same item.
    const auto free = std::ranges::find(items, eResourceType::NUM); // the next tap fills that place
    if (free != items.end()) m_selectedItemSlot = int(free - items.begin());
    UpdateEquippedItems();
}

void EditTeamScreen::UpdateEquippedItems()
{
    const Team& team = *CurrentTeam();
    if (m_equippedItemsDict.IsNull()) {
        m_equippedItemsDict = Value::NewList();
        for (int i = 0; i < RosterData::BATTLE_ITEM_SLOTS; ++i) m_equippedItemsDict.Add(Value::NewObject({{"index", i}}));
    }
    for (int i = 0; i < RosterData::BATTLE_ITEM_SLOTS; ++i) {
        const Value& place = m_equippedItemsDict[size_t(i)];
        const auto item = FindItem(team.m_items[size_t(i)]);
        place.Set("id", team.m_items[size_t(i)]);
        place.Set("is_selected", i == m_selectedItemSlot);
        place.Set("has_item", bool(item));
        if (!item) continue;
        // Rarity counts from 0 and stars from 1, so a rarity of 2 shows three stars.
        place.Set("stars", int(item->m_rarity) + 1);
        // Shows what can be taken into battle: of 7 held with a maximum of 3, it says 3.
        place.Set("count", std::min(item->m_maxIngame, Held(item->m_id)));
        place.Set("max", item->m_maxIngame);
    }
    m_dd->SetVariable("equipped_items", m_equippedItemsDict);
    // The list to choose from depends on what the places hold, so it is renewed with them while a
    // place is chosen.
    if (m_selectedItemSlot >= 0) ShowItemsToChoose();
}

void EditTeamScreen::ShowItemsToChoose()
{
    const std::vector<eResourceType>& taken = CurrentTeam()->m_items;
    // Needs a chosen item place; UpdateEquippedItems checks that before it calls.
    const eResourceType selected = taken.at(size_t(m_selectedItemSlot));
    const Value items = Value::NewList();
    // Walks the values of the enum from b1_1 to b4_6, so an item whose value lies outside that
    // range is not offered. Those without a definition or with none held are passed over.
    for (int type = int(eResourceType::b1_1); type <= int(eResourceType::b4_6); ++type) {
        const auto id = eResourceType(type);
        const auto item = FindItem(id);
        if (!item || Held(id) == 0) continue;
        // An item that sits in another place is unavailable, so that it isn't taken twice; the one
        // in the chosen place is marked as selected instead.
        items.Add(Value::NewObject({{"id", id},
                                    {"stars", int(item->m_rarity) + 1},
                                    {"count", Held(id)},
                                    {"selected", id == selected},
                                    {"unavailable", id != selected && std::ranges::count(taken, id) > 0}}));
    }
    m_itemGrid->Populate(items);
    m_dd->SetVariable("has_no_items", items.Size() == 0);
}

// Below what was pressed, and within the list.
void EditTeamScreen::ShowItemDescription(Dictionary dd)
{
    const auto id = dd->GetVariable("id", eResourceType::NUM).To<eResourceType>();
    const auto item = FindItem(id);
    m_dd->SetVariable("info_item_id", id);
    m_dd->SetVariable("info_item_stars", item ? int(item->m_rarity) + 1 : 0);
    m_descriptionWidget->OnShow();

    RectTransform& popup = RectTransform::Of(*m_descriptionWidget);
    const RectTransform::Corners pressed = RectTransform::Of(*dd).WorldCorners(); // bottom left, top left, top right, bottom right
    const RectTransform::Corners area = RectTransform::Of(*m_itemGrid->Owner().Parent()).WorldCorners();
    popup.SetPivot({0.5f, 1});
    // The middle of the popup's upper edge goes to the right edge of what was pressed, a quarter
    // of its height below the top. With a top right corner at (300, 200) and a height of 80 that
    // is (300, 180).
    popup.SetPosition(pressed[2] - (pressed[1] - pressed[0]) * 0.25f);
    const RectTransform::Corners shown = popup.WorldCorners();
    // The margin is scaled because corners are in world units. A positive value tells how far the
    // popup sticks out on that side: a right edge at 1010, a list ending at 1000 and a margin of
    // 16 give 26.
    const float edge = EDGE * popup.LossyScale().x, right = shown[2].x + edge - area[2].x, left = area[0].x + edge - shown[0].x;
    // The right side goes first, and the left one is looked at only when the right fits.
    popup.SetPosition(popup.Position() + engine::Vector3(right > 0 ? -right : std::max(left, 0.0f), 0, 0));
}

// Cards

static void ShowCard(const RosterData::HeroPtr& hero, const RosterData::CarPtr& car, bool carFirst)
{
    HeroCardScreen::Open(hero, car, HeroCardScreen::eMode::NORMAL, carFirst);
}

void EditTeamScreen::ShowHeroCard(Dictionary dd)
{
    const int place = PlaceOf(dd);
    // The same index means two things: below a ScrollSnapRect it is a place in the team, elsewhere
    // a position in the list of heroes.
    const bool isInTeam = bool(dd->GetAbove<ZT::ScrollSnapRect>());
    const RosterData::HeroPtr hero = isInTeam ? Roster().GetHero(GetHeroInCurrentTeam(place)) : GetHero(place);
    if (hero) ShowCard(hero, Roster().GetCar(GetCurrentCarSelection(hero->m_id)), false);
}

void EditTeamScreen::ShowCarCard(Dictionary dd)
{
    const int place = PlaceOf(dd);
    ShowCard(Roster().GetHero(GetHeroInCurrentTeam(place)), Roster().GetCar(GetCarInCurrentTeam(place)), true);
}

void EditTeamScreen::ShowCarCardWithCurrentHero(const RosterData::CarPtr& car)
{
    ShowCard(Roster().GetHero(SelectedHeroForCar()), car, true);
}

// The buttons below the lists

void EditTeamScreen::OnShowChosen()
{
    const bool isCar = m_selectedHero < 0;
    const int place = isCar ? m_selectedCarSlot : m_selectedHero;
    // Nothing is shown while only an item is chosen, since both other indexes are then -1.
    if (place < 0) return;
    const auto hero = Roster().GetHero(GetHeroInCurrentTeam(place));
    if (hero) ShowCard(hero, Roster().GetCar(GetCarInCurrentTeam(place)), isCar);
}

void EditTeamScreen::OnRemoveChosen()
{
    if (m_selectedHero >= 0)
        ClearHero(m_selectedHero);
    else if (m_selectedItemSlot >= 0)
        ClearItem(size_t(m_selectedItemSlot));
    else if (m_selectedCarSlot >= 0)
        ChangeCar(m_selectedCarSlot, "");
}
