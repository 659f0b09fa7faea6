/*
 * Maps the battle items to and from keyed data: the table passes its rows under one key, and each
 * row passes its own fields.
 */
#include "gamedata/missions/BattleItemParams.h"
#include "engine/core/Describe.h"
#include "foundation/serialiser/DictSerialiser.h"

void BattleItemParams::BattleItemDefinition::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("id", m_id);
    serialiser.Serialise("rarity", m_rarity);
    serialiser.Serialise("max_ingame", m_maxIngame);
    // Effects are a list, so one item can have several, whereas the visual is a single name.
    serialiser.Serialise("effects", m_effects);
    serialiser.Serialise("visual", m_visual);
}

void BattleItemParams::Serialise(ZT::DictSerialiser& serialiser) { serialiser.Serialise("items", m_items); }

const bool BattleItemParams::g_described = engine::Describe<BattleItemParams>("BattleItemParams");
