/*
 * Reads or writes the four kinds of rows and finds them by id. Each kind has its own dict and its
 * own lookup, so an id counts within its kind: the same def_id may stand for an offer and for a
 * summon event.
 */
#include "gamedata/shop/OfferParams.h"
#include "engine/core/Describe.h"

void OfferParams::Serialise(ZT::DictSerialiser& serialiser)
{
    // The key is the same field by which the lookups below search.
    serialiser.SerialiseAsDict("offers", "def_id", m_offers);
    serialiser.SerialiseAsDict("hotm", "def_id", m_heroOfTheMonthData);
    serialiser.SerialiseAsDict("contextual_events", "def_id", m_contextualEventDefinitions);
    serialiser.SerialiseAsDict("summon_events", "def_id", m_summonEventDefiniton);
}

std::shared_ptr<const OfferDefinition> OfferParams::GetDefinition(const std::string& defId) const
{
    return FindRow(m_offers, &OfferDefinition::m_defId, defId);
}

std::shared_ptr<const HeroOfTheMonthDefinition> OfferParams::GetHOTMDefinition(const std::string& defId) const
{
    return FindRow(m_heroOfTheMonthData, &HeroOfTheMonthDefinition::m_defId, defId);
}

std::shared_ptr<const ContextualEventDefinition> OfferParams::GetContextualEventDefinition(const std::string& defId) const
{
    return FindRow(m_contextualEventDefinitions, &ContextualEventDefinition::m_defId, defId);
}

std::shared_ptr<const SummonEventDefinition> OfferParams::GetSummonEventDefinition(const std::string& defId) const
{
    return FindRow(m_summonEventDefiniton, &SummonEventDefinition::m_defId, defId);
}

const bool OfferParams::g_described = engine::Describe<OfferParams>("OfferParams");
