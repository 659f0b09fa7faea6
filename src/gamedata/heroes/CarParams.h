#pragma once
// The table of all cars, of the components for their slots, and of how cars grow.
#include "gamedata/GameTable.h"
#include "gamedata/heroes/CarDefinition.h"
#include "gamedata/heroes/CarLevelDefinition.h"
#include "gamedata/Rows.h"

struct HeroDefinition;

class CarParams : public GameTable<CarParams> {
public:
    using eBuffType = eCarBuffType;
    using CarDefinition = ::CarDefinition;
    using BuffSlotDefinition = ::BuffSlotDefinition;
    using CarLevelDefinition = ::CarLevelDefinition;

    struct ComponentDefinition {
        eResourceType m_id = {};
        eRarity m_rarity = eRarity::Common;
        int m_power = 0; // that each open slot for it gives a car
        std::string m_usageDescription, m_locationDescription;

        void Serialise(ZT::DictSerialiser& serialiser);
    };

    Rows<CarDefinition> m_cars;
    Rows<ComponentDefinition> m_components;
    Rows<CarLevelDefinition> m_carLevels;
    std::vector<std::string> m_manufacturers, m_categories;

    std::shared_ptr<const CarDefinition> GetCarDef(const std::string& id) const;
    std::shared_ptr<const ComponentDefinition> GetCarComponentDef(eResourceType componentId) const; // none for any other resource
    std::shared_ptr<const CarLevelDefinition> GetCarLevelDef(eRarity rarity) const;
    std::shared_ptr<const CarDefinition> GetDefaultCarDef(eElement element, eRarity rarity) const; // for heroes without a car
    std::shared_ptr<const CarDefinition> GetIdealCarMatch(const HeroDefinition& heroDef) const;
    void GetRequiredAssetBundles(AssetKeys& keys) const; // of the cars that everybody gets soon

    std::string_view GetGameDataId() const override { return "cars"; }
    void Serialise(ZT::DictSerialiser& serialiser) override;

private:
    static const bool g_described;
};
