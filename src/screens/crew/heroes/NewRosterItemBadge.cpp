#include "screens/crew/heroes/NewRosterItemBadge.h"
#include "engine/core/Describe.h"
#include "player/roster/RosterData.h"
#include "player/WhoPlays.h"
#include "ui/dd/Variables.h"

void NewRosterItemBadge::Refresh()
{
    if (!PlayerData::Instance()) return;
    const RosterData& roster = *PlayerData::GetRoster();
    const size_t heroes = m_itemType == eItemType::CARS ? 0 : roster.GetNewHeroes().size();
    const size_t cars = m_itemType == eItemType::HEROES ? 0 : roster.GetNewCars().size();
    ZT::Variables& dd = *Get<ZT::Variables>();
    dd.SetVariable("has_new_items", heroes + cars > 0);
    dd.SetVariable("num_new_items", int(heroes + cars));
}

const bool NewRosterItemBadge::g_described = engine::Describe<NewRosterItemBadge>("NewRosterItemBadge")
                                                 .Set<&NewRosterItemBadge::m_itemType>("type")
                                                 .On<&NewRosterItemBadge::Refresh>("Refresh")
                                                 .Requires<ZT::Variables>();
