/*
 * Maps the loot table to and from keyed data and does no drawing itself. The table passes three
 * separate lists, and their rows pass the nested ones. A definition leads to its bucket rolls,
 * each roll names a bucket by id, and that bucket lists the items.
 */
#include "gamedata/missions/LootParams.h"
#include "engine/core/Describe.h"
#include "foundation/serialiser/DictSerialiser.h"

void LootParams::LootScore::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("item", m_item);
    serialiser.Serialise("score", m_score);
}

void LootParams::BucketDefinition::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("id", m_id);
    // These scores weigh the items of a bucket against each other.
    serialiser.Serialise("loot_scores", m_lootScores);
}

void LootParams::RollScore::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("rolls", m_numRolls);
    serialiser.Serialise("score", m_score);
}

void LootParams::BucketRoll::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("id", m_bucketId);
    // These scores weigh numbers of rolls, not items: each entry pairs a possible number with its
    // weight.
    serialiser.Serialise("roll_scores", m_rollScores);
}

void LootParams::LootDefinition::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("id", m_id);
    serialiser.Serialise("bucket_rolls", m_bucketRolls);
}

void LootParams::LootBonus::Serialise(ZT::DictSerialiser& serialiser)
{
    // The key here is "bucket_id", while a bucket roll stores the same kind of reference under
    // "id"; the two are not interchangeable in the data.
    serialiser.Serialise("bucket_id", m_bucketId);
    serialiser.Serialise("roll_mult", m_rollMultiplier);
}

void LootParams::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("buckets", m_buckets);
    serialiser.Serialise("loot_defs", m_lootDefs);
    serialiser.Serialise("loot_bonuses", m_lootBonuses);
}

const bool LootParams::g_described = engine::Describe<LootParams>("LootParams");
