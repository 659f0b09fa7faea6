#pragma once
// Gems for not waiting until the end of something; none once it has come. Times are in seconds.
#include "gamedata/base/EconomyParams.h"

inline int GetSkipPrice(EconomyParams::eTimerType timer, double end, double now)
{
    return end > now ? EconomyParams::Instance()->GetGemsCostToSkip(timer, float(end - now)) : 0;
}
inline int GetSkipPrice(eBuildingType built, double end, double now)
{
    return end > now ? EconomyParams::Instance()->GetGemsCostToSkipBuildingUpgrade(built, float(end - now)) : 0;
}
