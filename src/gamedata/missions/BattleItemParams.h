#pragma once
// The table of what a team can take into battle and use up there.
#include "gamedata/effects/ActorSpecial.h"
#include "gamedata/GameEnums.h"
#include "gamedata/GameTable.h"
#include "gamedata/Rows.h"

class BattleItemParams : public GameTable<BattleItemParams> {
public:
    struct BattleItemDefinition {
        eResourceType m_id = eResourceType::gems; // the player owns so many of it
        eRarity m_rarity = eRarity::Common;
        int m_maxIngame = 1; // in one battle
        std::vector<ActorSpecial::Effect> m_effects;
        std::string m_visual;

        void Serialise(ZT::DictSerialiser& serialiser);
    };
    Rows<BattleItemDefinition> m_items;

    std::string_view GetGameDataId() const override { return "battle_items"; }
    void Serialise(ZT::DictSerialiser& serialiser) override;

private:
    static const bool g_described;
};
