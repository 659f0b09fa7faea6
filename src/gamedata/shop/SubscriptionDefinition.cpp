/*
 * Maps the terms of a subscription to their keys, with its kind of purchase added on writing.
 */
#include "gamedata/shop/SubscriptionDefinition.h"
#include "foundation/serialiser/DictSerialiser.h"

void SubscriptionDefinition::Serialise(ZT::DictSerialiser& serialiser)
{
    // The kind has no field here: it is fixed text, spelt like ePurchaseType::SUBSCRIPTION, and
    // isn't looked at on reading.
    if (serialiser.IsWriting()) serialiser.GetHashtable().Set("purchase_type", "SUBSCRIPTION");
    serialiser.Serialise("enabled", m_enabled);
    serialiser.Serialise("id", m_id);
    serialiser.Serialise("type", m_type);
    serialiser.Serialise("days", m_days);
    serialiser.Serialise("gems", m_gems);
    serialiser.Serialise("loot_tickets", m_lootTickets);
    serialiser.Serialise("summon_tokens", m_summonTokens);
    serialiser.Serialise("name", m_name);
    serialiser.Serialise("icon", m_icon);
}
