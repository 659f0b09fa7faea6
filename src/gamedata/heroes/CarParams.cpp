#include "gamedata/heroes/CarParams.h"
#include "engine/core/Describe.h"
#include "foundation/serialiser/DictSerialiser.h"
#include "gamedata/heroes/BuffSlotDefinition.h"
#include "gamedata/heroes/HeroDefinition.h"

void CarParams::ComponentDefinition::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("id", m_id);
    serialiser.Serialise("rarity", m_rarity);
    serialiser.Serialise("power", m_power);
    serialiser.Serialise("usage_desc", m_usageDescription);
    serialiser.Serialise("location_desc", m_locationDescription);
}

void CarParams::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.SerialiseAsDict("cars", "id", m_cars);
    serialiser.SerialiseAsDict("components", "id", m_components);
    serialiser.SerialiseAsDict("levels", "rarity", m_carLevels);
    serialiser.Serialise("manufacturers", m_manufacturers);
    serialiser.Serialise("categories", m_categories);
}

std::shared_ptr<const CarDefinition> CarParams::GetCarDef(const std::string& id) const { return FindRow(m_cars, &CarDefinition::m_id, id); }

std::shared_ptr<const CarParams::ComponentDefinition> CarParams::GetCarComponentDef(eResourceType componentId) const
{
    return FindRow(m_components, &ComponentDefinition::m_id, componentId);
}

std::shared_ptr<const CarLevelDefinition> CarParams::GetCarLevelDef(eRarity rarity) const
{
    return FindRow(m_carLevels, &CarLevelDefinition::m_rarity, rarity);
}

std::shared_ptr<const CarDefinition> CarParams::GetDefaultCarDef(eElement element, eRarity rarity) const
{
    for (const auto& car : m_cars)
        if (car->m_element == element && car->m_rarity == rarity) return car;
    return nullptr;
}

std::shared_ptr<const CarDefinition> CarParams::GetIdealCarMatch(const HeroDefinition& heroDef) const
{
    if (const auto car = GetDefaultCarDef(heroDef.m_element, heroDef.m_rarity)) return car;
    if (const auto car = FindRow(m_cars, &CarDefinition::m_element, heroDef.m_element)) return car;
    return m_cars.at(0);
}

void CarParams::GetRequiredAssetBundles(AssetKeys& keys) const
{
    for (const auto& car : m_cars)
        if (car->m_rarity <= eRarity::Uncommon) car->GetRequiredAssetBundles(keys);
}

const bool CarParams::g_described = engine::Describe<CarParams>("CarParams");
