#pragma once
// The table of the raids' trophy road: from so many trophies on, chests and bounties are better.
#include "gamedata/GameTable.h"

class RaidParams : public GameTable<RaidParams> {
public:
    struct RewardTierDefinition {
        std::string m_lootId; // what the chest holds
        int m_trophyTarget = 0;
        int m_rerollCash = 0; // for another opponent

        void Serialise(ZT::DictSerialiser& serialiser);
    };
    struct BountyTierDefinition {
        int m_trophyTarget = 0;
        int m_metal = 0, m_cash = 0, m_recruits = 0;

        void Serialise(ZT::DictSerialiser& serialiser);
    };
    // The lowest target first
    std::vector<RewardTierDefinition> m_chestTiers;
    std::vector<BountyTierDefinition> m_bountyTiers;

    // The highest tier that the trophies reach, 0 when they reach none.
    int GetChestTier(int trophies) const;
    int GetBountyTier(int trophies) const;
    int GetRerollCost(int trophies) const;

    std::string_view GetGameDataId() const override { return "raids"; }
    void Serialise(ZT::DictSerialiser& serialiser) override;

private:
    static const bool g_described;
};
