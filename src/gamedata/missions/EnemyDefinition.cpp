/*
 * Describes one kind of enemy: reads and writes its fields and turns its template names into the
 * asset keys of its models. The templates are stored as bare names, and ActorKey makes the key
 * whenever one is asked for.
 */
#include "gamedata/missions/EnemyDefinition.h"
#include "foundation/serialiser/DictSerialiser.h"
#include "foundation/text/Localization.h"

std::string EnemyDefinition::GetName() const { return ZT::Localization::Get(m_niceName); }

// The character wins when both templates are set; the vehicle is used only when there is no
// character.
std::string EnemyDefinition::GetModel() const { return ActorKey(m_characterTemplate.empty() ? m_vehicleTemplate : m_characterTemplate); }

// Adds to the caller's keys without clearing them, so that many enemies can be gathered into one
// set. Both flags may be set, and then both models are added; a template that is empty adds
// nothing.
void EnemyDefinition::GetAssetBundlesToPreload(AssetKeys& keys, bool isOnFoot, bool isVehicle) const
{
    if (isVehicle && !m_vehicleTemplate.empty()) keys.insert(ActorKey(m_vehicleTemplate));
    if (isOnFoot && !m_characterTemplate.empty()) keys.insert(ActorKey(m_characterTemplate));
}

void EnemyDefinition::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("id", m_id);
    serialiser.Serialise("vehicle_prefab", m_vehicleTemplate);
    serialiser.Serialise("character_prefab", m_characterTemplate);
    serialiser.Serialise("element", m_element);
    serialiser.Serialise("name", m_niceName);
    serialiser.Serialise("image", m_image);
    serialiser.Serialise("fe_image", m_frontendImage);
    serialiser.Serialise("special_effects", m_specials);
    serialiser.Serialise("special_name", m_specialName);
    serialiser.Serialise("special_visual", m_specialVisual);
    serialiser.Serialise("mana_speed", m_manaSpeedDescription);
    // The number that GetManaPerTile returns; the field before it is a separate string, and
    // neither is derived from the other.
    serialiser.Serialise("mana_speed_val", m_manaSpeed);
    serialiser.Serialise("move_style", m_moveStyle);
    serialiser.SerialiseIf(m_largeOnEnemiesScreen, "large_on_enemies_screen", m_largeOnEnemiesScreen);
}
