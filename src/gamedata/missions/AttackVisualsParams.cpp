/*
 * Maps the table of attack visuals to and from keyed data and picks the effect name that suits an
 * actor. Control runs from the table to its rows, and from each row to its list of visuals. Once a
 * row is found by id, its visuals answer for firing and landing through one shared choice, so both
 * treat the kinds of actor alike.
 */
#include "gamedata/missions/AttackVisualsParams.h"
#include "engine/core/Describe.h"
#include "foundation/serialiser/DictSerialiser.h"

void AttackVisualsParams::VisualDefinition::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("card_fire", m_cardFireEffect);
    serialiser.Serialise("character_fire", m_characterFireEffect);
    serialiser.Serialise("vehicle_fire", m_vehicleFireEffect);
    serialiser.Serialise("card_land", m_cardLandEffect);
    serialiser.Serialise("character_land", m_characterLandEffect);
    serialiser.Serialise("vehicle_land", m_vehicleLandEffect);
    serialiser.Serialise("is_offensive", m_isOffensive);
}

// Returns one of its arguments by reference, so callers must pass strings that outlive the call,
// as the members passed below do. A new kind of actor needs a case here, or it gets the empty
// string.
static const std::string& Choose(eActorVisual actor, const std::string& card, const std::string& character, const std::string& vehicle)
{
    switch (actor) {
    case eActorVisual::HERO_CARD: return card;
    case eActorVisual::ENEMY_CHARACTER: return character;
    case eActorVisual::ENEMY_VEHICLE: return vehicle;
    }
    // Static because a reference to it is returned; a plain local would be gone by the time the
    // caller reads it.
    static const std::string none;
    return none;
}

const std::string& AttackVisualsParams::VisualDefinition::GetFireEffect(eActorVisual actor) const
{
    // The three effects have the same type, so swapping two would compile and play the wrong one:
    // the order must stay card, character, vehicle.
    return Choose(actor, m_cardFireEffect, m_characterFireEffect, m_vehicleFireEffect);
}

const std::string& AttackVisualsParams::VisualDefinition::GetLandEffect(eActorVisual target) const
{
    return Choose(target, m_cardLandEffect, m_characterLandEffect, m_vehicleLandEffect);
}

void AttackVisualsParams::MultiVisualDefinition::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("id", m_id);
    serialiser.Serialise("visuals", m_visuals);
}

void AttackVisualsParams::Serialise(ZT::DictSerialiser& serialiser) { serialiser.Serialise("visuals", m_visuals); }

std::shared_ptr<const AttackVisualsParams::MultiVisualDefinition> AttackVisualsParams::FindDefinition(const std::string& id) const
{
    // Matches on the id of the whole set, not on a single visual; the caller walks m_visuals in
    // the result.
    return FindRow(m_visuals, &MultiVisualDefinition::m_id, id);
}

// Initialising this constant makes the call during static initialisation, so no other code has to
// call it for this table.
const bool AttackVisualsParams::g_described = engine::Describe<AttackVisualsParams>("AttackVisualsParams");
