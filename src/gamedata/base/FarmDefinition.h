#pragma once
// What makes a resource by itself until it is full: the cash and metal farms, and the scrapyard.
#include "gamedata/base/BuildingDefinition.h"

class FarmDefinition : public BuildingDefinition {
public:
    struct Level {
        float m_farmRate = 0; // an hour
        int m_capacity = 0;   // the most that it holds until somebody collects it

        virtual ~Level() = default;
        float FillTimeSeconds() const { return float(m_capacity) * 3600 / m_farmRate; }
        virtual void Serialise(ZT::DictSerialiser& serialiser);
    };
    eResourceType m_resourceType = eResourceType::NUM;

    eBuildingType GetBuildingType() const override;
    virtual std::shared_ptr<const Level> GetLevel(int level) const = 0; // none while it is being built
    void Serialise(ZT::DictSerialiser& serialiser) override;
};

class PureFarmDefinition : public FarmDefinition {
public:
    Rows<Level> m_levels;

    std::shared_ptr<const Level> GetLevel(int level) const override;
    void Serialise(ZT::DictSerialiser& serialiser) override;
};
