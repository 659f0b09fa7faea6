#include "screens/crew/heroes/RosterScreen.h"
#include "engine/core/Describe.h"
#include "engine/ui/Texts.h"
#include "engine/ui/widgets/Notice.h"
#include "engine/ui/widgets/ScrollView.h"
#include "foundation/text/Localization.h"
#include "player/items/EquipmentData.h"
#include "screens/crew/heroes/cars/CarLevelUpScreen.h"
#include "screens/crew/heroes/equipment/EquipmentCardScreen.h"
#include "screens/crew/heroes/equipment/EquipmentLevelUpScreen.h"
#include "screens/crew/heroes/equipment/EquipmentTile.h"
#include "screens/crew/heroes/HeroCardScreen.h"
#include "screens/crew/heroes/HeroLevelUpScreen.h"
#include "screens/crew/heroes/HeroSortOrderWidget.h"
#include "screens/crew/heroes/HeroTile.h"
#include "screens/crew/heroes/TrainerCardScreen.h"
#include "screens/crew/team/EditTeamScreen.h"
#include "ui/dd/Variables.h"
#include "ui/flow/FEFlowController.h"
#include "ui/lists/UIGridPopulator.h"
#include "ui/lists/UIMultiGridTypePopulator.h"
#include "ui/screens/FEScreenManager.h"
#include "ui/screens/WhileShown.h"
#include "ui/shared/ConfirmationDialog.h"

using engine::EnumText, engine::Notice, engine::Value;

static RosterData& Roster() { return *PlayerData::GetRoster(); }

void RosterScreen::Awake()
{
    SingletonFEScreen::Awake();
    OnSelectModeCard();
    m_sortPopup->m_sortOrderchangedEvent.Add(this, &RosterScreen::Refresh);
}

void RosterScreen::OnTransitionInStarted()
{
    OnTabSelected(m_dd->GetString("first_tab", "HEROES"));
    if (std::exchange(m_beginsAtTop, false))
        for (const auto& list : Owner().GetAllBelow<engine::ScrollView>(true)) list->SetNormalisedPosition({0, 1});
    ZT::WhileShown(this, Roster().m_rosterUpdated, &RosterScreen::Refresh);
}

void RosterScreen::OnTabSelected(const std::string& tab)
{
    m_cardMode = engine::ParseEnum<eCardMode>(tab).value_or(eCardMode::HEROES);
    m_dd->SetVariable("first_tab", EnumText(m_cardMode)); // for who comes back from a card or a team; the menu chooses anew
    m_sortPopup->IsHeroes = m_cardMode == eCardMode::HEROES;
    m_sortPopup->Refresh(); // and with it the list
    m_dd->SetVariable("num_new_heroes", int(Roster().GetNewHeroes().size()));
    m_dd->SetVariable("num_new_cars", int(Roster().GetNewCars().size()));
}

void RosterScreen::SetSelectMode(eSelectMode mode)
{
    m_selectMode = mode;
    m_dd->SetVariable("select_mode", EnumText(mode));
}

void RosterScreen::Refresh()
{
    m_dd->SetVariable("tab", EnumText(m_cardMode));
    const int capacity = Roster().GetCapacity();
    m_dd->SetVariable("capacity", capacity);
    if (m_cardMode == eCardMode::HEROES)
        ShowHeroes();
    else if (m_cardMode == eCardMode::CARS)
        ShowCars();
    else
        ShowItems();
    const int count = m_dd->GetInt("num_items");
    m_dd->SetVariable("lacks_cars", m_cardMode == eCardMode::CARS && count == 0); // calls bring some
    m_dd->SetVariable("count_line", m_cardMode == eCardMode::ITEMS ? ZT::Localization::Format("TEXT_XPieces", count)
                                                                   : ZT::Localization::Format("TEXT_PlacesTaken", count, capacity));
}

void RosterScreen::ShowHeroes()
{
    const RosterData::Heroes heroes = Roster().GetAllHeroes(m_sortPopup->SortOrder);
    const Value tiles = Value::NewListFor(heroes.size());
    for (const RosterData::HeroPtr& hero : heroes) tiles.Add(Describe(*hero));
    const Value freePlace = Value::NewObject({{"empty", true}}), nextPlace = Value::NewObject({{"empty", true}, {"next", true}});
    for (int i = Roster().GetHeroCount(); i < Roster().GetCapacity(); ++i) tiles.Add(i == Roster().GetHeroCount() ? nextPlace : freePlace);
    m_gridPopulator->Populate(tiles, [](const Value& tile) -> std::string {
        return !tile["empty"].ToBool() ? "hero" : tile["next"].ToBool() ? "next" : "empty";
    });
    m_dd->SetVariable("num_items", Roster().GetHeroCount());
    OnSelectModeCard();
    Roster().ClearNewHeroes();
}

Value RosterScreen::Describe(const RosterData::Hero& hero)
{
    const Value tile = Value::NewObject(20);
    HeroTile::Fill(tile, hero);
    HeroTile::FillTrainer(tile, hero);
    HeroTile::FillTeams(tile, Roster().GetTeamString(hero.m_id));
    tile.Set("index", hero.m_id);
    tile.Set("empty", false);
    tile.Set("is_new", std::ranges::count(Roster().GetNewHeroes(), hero.m_id) > 0);
    return tile;
}

void RosterScreen::ShowCars()
{
    const RosterData::Cars cars = Roster().GetAllCars(m_sortPopup->SortOrder);
    m_carGridPopulator->Populate(Value::NewList(cars));
    m_dd->SetVariable("num_items", int(cars.size()));
    Roster().ClearNewCars();
}

void RosterScreen::ShowItems()
{
    const EquipmentData::Items items = EquipmentTile::GetItemsByRarity();
    const Value tiles = Value::NewListFor(items.size());
    auto wearers = EquipmentTile::GetWearers();
    for (const EquipmentData::ItemPtr& item : items) {
        const Value tile = Value::NewObject({{"id", item->m_id}});
        EquipmentTile::Fill(tile, *item);
        EquipmentTile::FillWearer(tile, wearers[item->m_id]);
        tiles.Add(tile);
    }
    m_itemGridPopulator->Populate(tiles);
    m_dd->SetVariable("num_items", int(items.size()));
}

// What is pressed

void RosterScreen::OnHeroSelect(Dictionary item)
{
    const RosterData::HeroPtr hero = Roster().GetHero(item->GetString("index"));
    if (!hero) return;
    const bool isTrainer = HeroTile::IsTrainer(*hero);
    if (m_selectMode == eSelectMode::LEVEL_UP) {
        if (isTrainer)
            return ConfirmationDialog::Instance()->Tell(engine::Texts::ToUpper(ZT::Localization::Get("TEXT_CantLevelTrainerTitle")),
                                                        "TEXT_CantLevelTrainerBody", "game");
        OnSelectModeCard();
        if (hero->IsMaxLevel()) return Notice::Show(ZT::Localization::Get("TEXT_HeroIsBest"));
        return HeroLevelUpScreen::Open(hero);
    }
    if (isTrainer) return TrainerCardScreen::Open(hero);
    HeroCardScreen::Open(hero, nullptr, HeroCardScreen::eMode::NORMAL);
}

void RosterScreen::OnCarSelect(const RosterData::CarPtr& car)
{
    if (m_selectMode == eSelectMode::LEVEL_UP) {
        OnSelectModeCard();
        if (car->IsMaxLevel()) return Notice::Show(ZT::Localization::Get("TEXT_CarLevelUp_MaxLevel"));
        return CarLevelUpScreen::Open(car);
    }
    HeroCardScreen::Open(nullptr, car, HeroCardScreen::eMode::NORMAL);
}

void RosterScreen::OnItemSelect(Dictionary item)
{
    const EquipmentData::ItemPtr equipment = PlayerData::GetHeroEquipment()->GetItem(item->GetString("id"));
    if (!equipment) return;
    if (m_selectMode == eSelectMode::LEVEL_UP) {
        OnSelectModeCard();
        if (equipment->IsMaxLevel()) return Notice::Show(ZT::Localization::Get("TEXT_BuildingIsBest"));
        return EquipmentLevelUpScreen::Open(equipment);
    }
    EquipmentCardScreen::Open(equipment, EquipmentCardScreen::eMode::NORMAL);
}

void RosterScreen::OnEditTeam() { EditTeamScreen::Open(EditTeamScreen::eMode::ROSTER, RosterData::eAttackTeam::DEFAULT); }

void RosterScreen::OnCallSomebody() { ZT::SendFlowEvent("ON_SUMMON_SELECT"); }

void RosterScreen::OnExitScreen()
{
    m_beginsAtTop = true;
    ZT::FEScreenManager::Instance()->RemoveScreen(Name());
    ZT::SendFlowEvent("ON_BACK");
}

const bool RosterScreen::g_described = engine::Describe<RosterScreen>("RosterScreen")
                                           .Set<&RosterScreen::m_gridPopulator>("heroes")
                                           .Set<&RosterScreen::m_carGridPopulator>("cars")
                                           .Set<&RosterScreen::m_itemGridPopulator>("items")
                                           .Set<&RosterScreen::m_sortPopup>("order")
                                           .On<&RosterScreen::OnTransitionInStarted>("OnTransitionInStarted")
                                           .On<&RosterScreen::OnHeroesTab>("OnHeroesTab")
                                           .On<&RosterScreen::OnCarsTab>("OnCarsTab")
                                           .On<&RosterScreen::OnItemsTab>("OnItemsTab")
                                           .On<&RosterScreen::OnHeroSelect>("OnHeroSelect")
                                           .On<&RosterScreen::OnItemSelect>("OnItemSelect")
                                           .On<&RosterScreen::OnSelectModeLevelUp>("OnSelectModeLevelUp")
                                           .On<&RosterScreen::OnSelectModeCard>("OnSelectModeCard")
                                           .On<&RosterScreen::OnEditTeam>("OnEditTeam")
                                           .On<&RosterScreen::OnCallSomebody>("OnCallSomebody")
                                           .On<&RosterScreen::OnExitScreen>("OnExitScreen")
                                           .On<&RosterScreen::OnExitScreen>("OnBackButton")
                                           .Requires<ZT::Variables>();
