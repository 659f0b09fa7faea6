/*
 * Keeps four independent sets of rows, which Serialise handles together in one pass. A caller
 * passes an id to the lookup of the right kind and gets the row that describes it.
 */
#pragma once
// The table of what offers and events look like. The server deals them out by the ids of these rows.
#include "gamedata/GameTable.h"
#include "gamedata/Rows.h"
#include "gamedata/settings/LocalisationParams.h"
#include "gamedata/shop/EventDefinitions.h"
#include "gamedata/shop/OfferDefinition.h"

// The aliases let callers name the row types through the table, as in OfferParams::OfferItem,
// though the types are declared outside it.
class OfferParams : public GameTable<OfferParams>, public LocalisationParams::ICheckLocalisation {
public:
    using OfferDefinition = ::OfferDefinition;
    using OfferItem = ::OfferItem;
    using HeroOfTheMonthDefinition = ::HeroOfTheMonthDefinition;
    using ContextualEventDefinition = ::ContextualEventDefinition;
    using SummonEventDefinition = ::SummonEventDefinition;

    Rows<OfferDefinition> m_offers;
    Rows<HeroOfTheMonthDefinition> m_heroOfTheMonthData;
    Rows<ContextualEventDefinition> m_contextualEventDefinitions;
    Rows<SummonEventDefinition> m_summonEventDefiniton;

    // The lookups share ownership of a row but give it out as const: a caller may keep it, and
    // can't change the table through it.
    std::shared_ptr<const OfferDefinition> GetDefinition(const std::string& defId) const;
    std::shared_ptr<const HeroOfTheMonthDefinition> GetHOTMDefinition(const std::string& defId) const;
    std::shared_ptr<const ContextualEventDefinition> GetContextualEventDefinition(const std::string& defId) const;
    std::shared_ptr<const SummonEventDefinition> GetSummonEventDefinition(const std::string& defId) const;

    void CheckLocalisation(const std::string&, const ZT::Localization::Texts&) override {} // has nothing to ask for

    std::string_view GetGameDataId() const override { return "offers"; }
    void Serialise(ZT::DictSerialiser& serialiser) override;

private:
    // Initialised by the call of Describe, which thus runs with the static initialisers.
    static const bool g_described;
};
