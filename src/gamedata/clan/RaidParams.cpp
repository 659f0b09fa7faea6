#include "gamedata/clan/RaidParams.h"
#include "engine/core/Describe.h"
#include "foundation/serialiser/DictSerialiser.h"

void RaidParams::RewardTierDefinition::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("loot_id", m_lootId);
    serialiser.Serialise("trophy_target", m_trophyTarget);
    serialiser.Serialise("reroll_cash", m_rerollCash);
}

void RaidParams::BountyTierDefinition::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("trophy_target", m_trophyTarget);
    serialiser.Serialise("metal", m_metal);
    serialiser.Serialise("cash", m_cash);
    serialiser.Serialise("recruits", m_recruits);
}

void RaidParams::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("chest_tiers", m_chestTiers);
    serialiser.Serialise("bounty_tiers", m_bountyTiers);
}

template <class T> static int GetTier(const std::vector<T>& tiers, int trophies)
{
    for (size_t tier = tiers.size(); tier-- > 0;)
        if (tiers[tier].m_trophyTarget <= trophies) return int(tier);
    return 0;
}

int RaidParams::GetChestTier(int trophies) const { return GetTier(m_chestTiers, trophies); }
int RaidParams::GetBountyTier(int trophies) const { return GetTier(m_bountyTiers, trophies); }

int RaidParams::GetRerollCost(int trophies) const
{
    return m_chestTiers.empty() ? 0 : m_chestTiers[size_t(GetChestTier(trophies))].m_rerollCash;
}

const bool RaidParams::g_described = engine::Describe<RaidParams>("RaidParams");
