#pragma once
// A kind of building: what each step of building it costs and takes. Those who derive from it say what its levels are good for.
#include "gamedata/GameEnums.h"
#include "gamedata/ResourceCollection.h"
#include "gamedata/Rows.h"

class BuildingDefinition {
public:
    struct Upgrade {
        ResourceCollection m_cost;
        int m_upgradeTime = 0;     // seconds
        int m_strongholdLevel = 0; // that it asks for

        void Serialise(ZT::DictSerialiser& serialiser);
    };
    Rows<Upgrade> m_upgrades; // the first one builds it, at level 0; the others raise it by one

    virtual ~BuildingDefinition() = default;
    virtual eBuildingType GetBuildingType() const = 0;
    int MaxLevel() const { return int(m_upgrades.size()) - 1; }
    virtual void Serialise(ZT::DictSerialiser& serialiser);
};
