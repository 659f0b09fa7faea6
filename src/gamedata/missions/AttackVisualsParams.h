#pragma once
// The table of what specials and battle items look like: the effects played where they are fired and where they land.
#include "gamedata/GameEnums.h"
#include "gamedata/GameTable.h"
#include "gamedata/Rows.h"

class AttackVisualsParams : public GameTable<AttackVisualsParams> {
public:
    struct VisualDefinition {
        std::string m_cardFireEffect, m_characterFireEffect, m_vehicleFireEffect;
        std::string m_cardLandEffect, m_characterLandEffect, m_vehicleLandEffect;
        bool m_isOffensive = false; // goes with an effect on the other side

        const std::string& GetFireEffect(eActorVisual actor = eActorVisual::HERO_CARD) const; // without an actor as from a card
        const std::string& GetLandEffect(eActorVisual target = eActorVisual::HERO_CARD) const;
        void Serialise(ZT::DictSerialiser& serialiser);
    };
    struct MultiVisualDefinition {
        std::string m_id;
        std::vector<VisualDefinition> m_visuals;

        void Serialise(ZT::DictSerialiser& serialiser);
    };
    Rows<MultiVisualDefinition> m_visuals;

    std::shared_ptr<const MultiVisualDefinition> FindDefinition(const std::string& id) const;

    std::string_view GetGameDataId() const override { return "attack_vfx"; }
    void Serialise(ZT::DictSerialiser& serialiser) override;

private:
    static const bool g_described;
};
