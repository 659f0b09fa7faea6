#include "gamedata/base/EconomyParams.h"
#include "engine/core/Describe.h"
#include "foundation/serialiser/DictSerialiser.h"

// Throws where there is no such number: a table may lack a rate, and a timer without an end never runs out.
static int RoundUp(float gems) { return engine::Value(std::ceil(gems)).ToInt32(); }

void EconomyParams::FuelTimerDefinition::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("max", m_max);
    serialiser.Serialise("time", m_time);
}

void EconomyParams::GemsSkipDefinition::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("timer", m_timer);
    serialiser.Serialise("gems_per_min", m_gemsPerMinute);
}

void EconomyParams::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("campaign_fuel", m_campaignFuel);
    serialiser.Serialise("raid_fuel", m_raidFuel);
    serialiser.Serialise("titan_fuel", m_titanFuel);
    serialiser.Serialise("raid_reroll_cash", m_raidRerollCash);
    serialiser.Serialise("gem_skip_costs", m_gemSkipCosts);
    serialiser.Serialise("cash_per_gem", m_cashPerGem);
    serialiser.Serialise("metal_per_gem", m_metalPerGem);
    serialiser.Serialise("create_clan_gems", m_createClanGemCost);
    serialiser.Serialise("roster_capacity_gems", m_rosterCapacityGemCost);
    serialiser.Serialise("daily_drop_gems", m_dailyDropGems);
    serialiser.Serialise("daily_drop_cooldown", m_dailyDropCooldown);
    serialiser.Serialise("daily_summon_cooldown", m_dailySummonCooldown);
    serialiser.Serialise("bonus_xp_reroll_cost", m_bonusXpRerollCost);
}

int EconomyParams::GetGemsCostToSkip(eTimerType timerType, float secondsRemaining) const
{
    const float minutes = secondsRemaining / 60;
    const auto cost = std::ranges::find(m_gemSkipCosts, timerType, &GemsSkipDefinition::m_timer);
    return RoundUp(cost == m_gemSkipCosts.end() ? minutes : minutes * cost->m_gemsPerMinute);
}

int EconomyParams::GetGemsCostToSkipBuildingUpgrade(eBuildingType buildingType, float secondsRemaining) const
{
    using enum eTimerType;
    constexpr eTimerType TIMERS[] = {StrongholdUpgrade, CashFarmUpgrade,     MetalFarmUpgrade, CashStorageUpgrade, MetalStorageUpgrade,
                                     HouseUpgrade,      TrainingCampUpgrade, ForgeUpgrade,     ScrapyardUpgrade};
    const size_t type = size_t(buildingType);
    return GetGemsCostToSkip(type < std::size(TIMERS) ? TIMERS[type] : NUM, secondsRemaining);
}

int EconomyParams::GetGemsCostToBuyResource(eResourceType type, int amount) const
{
    switch (type) {
    case eResourceType::cash: return RoundUp(float(amount) / float(m_cashPerGem));
    case eResourceType::metal: return RoundUp(float(amount) / float(m_metalPerGem));
    default: return 0;
    }
}

int EconomyParams::GetResourceAmountForGems(eResourceType type, int gems) const
{
    switch (type) {
    case eResourceType::cash: return gems * m_cashPerGem;
    case eResourceType::metal: return gems * m_metalPerGem;
    default: return 0;
    }
}

const bool EconomyParams::g_described = engine::Describe<EconomyParams>("EconomyParams");
