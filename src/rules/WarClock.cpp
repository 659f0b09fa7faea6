/*
 * Counts the stages of a war back and forth from its start, turning hours into seconds;
 * preparation is reckoned from matchmaking, not from the start.
 */
#include "rules/WarClock.h"
#include "gamedata/clan/WarParams.h"

static double Hours(float hours) { return double(hours) * 3600; }

double WarClock::GetMatchmakingTs(double start) { return start - Hours(WarParams::Instance()->m_matchmakeHours); }
double WarClock::GetPreparationTs(double start) { return GetMatchmakingTs(start) - Hours(WarParams::Instance()->m_preparationHours); }
double WarClock::GetEndTs(double start) { return start + Hours(WarParams::Instance()->m_warHours); }

int WarClock::GetMaxFuel(double start, double now, double& refreshTime)
{
    constexpr int AT_FIRST = 3, LATER = 6;
    const double refill = start + Hours(WarParams::Instance()->m_fuelRefillHours);
    refreshTime = now < start ? start : now < refill ? refill : 0;
    // The same two limits as for refreshTime, so both answers change together. The war's end plays
    // no part: the answer stays at 6 after it.
    return now < start ? 0 : now < refill ? AT_FIRST : LATER;
}
