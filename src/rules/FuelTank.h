#pragma once
// What fills up by itself as time goes by: fuel, and what is free once a day. A tank's timer is the moment at which it was empty, 0 when it
// is full.
#include "gamedata/GameEnums.h"
#include <optional>

NAMED_ENUM(eFuelType, campaign_fuel, daily_summon, raid_fuel, titan_fuel, daily_drop, NUM)

struct FuelTank {
    int m_max = 0;
    float m_refill = 1; // seconds for each unit

    static FuelTank Of(eFuelType type, int playerLevel);
    int Count(double timer, double now, float& waitTime) const; // seconds until the next unit, 0 when it is full
    double Spend(double timer, double now, int units) const;    // the timer then; later than now when there are fewer
};

std::optional<eFuelType> GetFuelForFlask(eResourceType flask);
