#include "player/clan/PlayerClanBuffData.h"
#include "foundation/serialiser/DictSerialiser.h"
#include "server/ServerTime.h"

void PlayerClanBuffData::_CollectBuildTime() { m_buildTime = ServerTime::GetCurrentTimeInSeconds(); }
void PlayerClanBuffData::_CollectCashVan() { m_cashVanTime = ServerTime::GetCurrentTimeInSeconds(); }

void PlayerClanBuffData::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("build_time", m_buildTime);
    serialiser.Serialise("cash_van", m_cashVanTime);
    serialiser.Serialise("titan_fuel", m_titanFuel);
}
