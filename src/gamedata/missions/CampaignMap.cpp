/*
 * Maps the campaign map to and from keyed data, level by level. A chapter passes its districts,
 * and each district its panels and decorations. Star chests form a separate tree that is not
 * reached from a chapter, so whoever owns them must serialise them on their own.
 */
#include "gamedata/missions/CampaignMap.h"
#include "foundation/serialiser/DictSerialiser.h"

void DistrictPanel::Serialise(ZT::DictSerialiser& serialiser)
{
    // Counted within the district, so moving a panel to another district means setting this anew.
    serialiser.Serialise("mission_index", m_missionIndex);
    serialiser.Serialise("image", m_image);
    serialiser.Serialise("character", m_character);
}

void DistrictDecoration::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("image", m_image);
    serialiser.Serialise("pos", m_pos);
    serialiser.Serialise("flip", m_flip);
}

void District::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("path_start", m_missionPathStart);
    serialiser.Serialise("panels", m_panels);
    serialiser.Serialise("decorations", m_decorations);
}

void Chapter::Serialise(ZT::DictSerialiser& serialiser) { serialiser.Serialise("districts", m_districts); }

void StarChest::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("stars", m_stars);
    serialiser.Serialise("loot_bucket", m_lootBucket);
}

void DistrictStarChests::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("map_pos", m_mapPos);
    // The order of this list carries meaning, as chests are opened in it; it must survive reading
    // and writing unchanged.
    serialiser.Serialise("chests", m_chests);
}
