/*
 * Derives a tank's content from a single timer, so nothing has to tick: Of picks size and speed,
 * Count reads the units at a given moment, and Spend moves the timer forward.
 */
#include "rules/FuelTank.h"
#include "gamedata/base/EconomyParams.h"
#include "gamedata/heroes/LevelingParams.h"
#include <cmath>

FuelTank FuelTank::Of(eFuelType type, int playerLevel)
{
    const EconomyParams& economy = *EconomyParams::Instance();
    switch (type) {
    case eFuelType::campaign_fuel: return {LevelingParams::Instance()->GetMaxCampaignFuel(playerLevel), economy.m_campaignFuel};
    case eFuelType::daily_summon: return {1, float(economy.m_dailySummonCooldown)};
    case eFuelType::raid_fuel: return {economy.m_raidFuel.m_max, economy.m_raidFuel.m_time};
    case eFuelType::titan_fuel: return {economy.m_titanFuel.m_max, economy.m_titanFuel.m_time};
    case eFuelType::daily_drop: return {1, float(economy.m_dailyDropCooldown)};
    // The default tank has no room, so it counts 0 units and no waiting.
    default: return {};
    }
}

int FuelTank::Count(double timer, double now, float& waitTime) const
{
    constexpr float MOST = 1e9f; // that a whole number can hold
    waitTime = 0;
    if (m_refill <= 0) return m_max;
    const double filled = std::min(now - timer, double(float(m_max) * m_refill));
    const float share = float(filled / double(m_refill));
    const int units = std::max(int(std::floor(std::max(share, -MOST))), 0); // the server's clock may be a little ahead
    // With 600 seconds a unit, room for 5 and 1500 seconds gone, the share is 2.5: 2 units, and
    // 300 seconds until the third.
    if (units < m_max) waitTime = std::min((float(units) - share + 1) * m_refill, MOST);
    return units;
}

double FuelTank::Spend(double timer, double now, int units) const
{
    // Time beyond a full tank is cut off first. With the same tank, a timer of 0 and now at 10000,
    // it starts from 7000; spending 2 gives 8200, which leaves 3.
    return std::max(timer, now - double(m_refill) * m_max) + double(m_refill) * units;
}

std::optional<eFuelType> GetFuelForFlask(eResourceType flask)
{
    switch (flask) {
    case eResourceType::campaign_flasks: return eFuelType::campaign_fuel;
    case eResourceType::raid_flasks: return eFuelType::raid_fuel;
    case eResourceType::titan_flasks: return eFuelType::titan_fuel;
    default: return {};
    }
}
