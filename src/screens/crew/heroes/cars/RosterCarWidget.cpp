/*
 * Shows one car of the garage as a tile and passes a click on it to the roster screen. OnInitItem
 * keeps the car from the list data, and OnClicked uses that kept car, so a tile without one
 * ignores clicks.
 */
#include "screens/crew/heroes/cars/RosterCarWidget.h"
#include "engine/core/Describe.h"
#include "screens/crew/heroes/HeroTile.h"
#include "screens/crew/heroes/RosterScreen.h"
#include "ui/dd/Variables.h"

void RosterCarWidget::OnInitItem(const engine::Value& data)
{
    m_car = data.AsRecord<RosterData::Car>();
    if (!m_car) return;
    if (!m_dd) m_dd = Get<ZT::Variables>();
    const engine::Value tile = engine::Value::NewObject();
    const RosterData& roster = *PlayerData::GetRoster();
    HeroTile::Fill(tile, *m_car);
    HeroTile::FillTeams(tile, roster.GetTeamString(*m_car));
    // The car counts as new while its id is in the roster's list of new cars.
    tile.Set("is_new", std::ranges::count(roster.GetNewCars(), m_car->m_id) > 0);
    HeroTile::Show(*m_dd, tile);
}

void RosterCarWidget::OnClicked()
{
    if (m_car) GetAbove<RosterScreen>()->OnCarSelect(m_car);
}

const bool RosterCarWidget::g_described =
    engine::Describe<RosterCarWidget>("RosterCarWidget").On<&RosterCarWidget::OnClicked>("OnClicked").Requires<ZT::Variables>();
