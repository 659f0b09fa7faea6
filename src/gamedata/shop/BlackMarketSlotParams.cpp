#include "gamedata/shop/BlackMarketSlotParams.h"
#include "engine/core/Describe.h"
#include "foundation/serialiser/DictSerialiser.h"

void BlackMarketSlotParams::SlotItem::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("id", m_itemId);
    serialiser.Serialise("odds", m_odds);
}

void BlackMarketSlotParams::SlotDefinition::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("id", m_id);
    serialiser.Serialise("items", m_items);
}

void BlackMarketSlotParams::EventSlot::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("id", m_slotId);
    serialiser.Serialise("item_id", m_itemId);
}

void BlackMarketSlotParams::EventDefinition::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("id", m_id);
    serialiser.Serialise("slots", m_slots);
}

void BlackMarketSlotParams::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.SerialiseAsDict("standard_slots", "id", m_slotDefinitions);
    serialiser.SerialiseAsDict("events", "id", m_eventDefinitions);
}

const bool BlackMarketSlotParams::g_described = engine::Describe<BlackMarketSlotParams>("BlackMarketSlotParams");
