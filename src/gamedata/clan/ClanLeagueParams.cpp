#include "gamedata/clan/ClanLeagueParams.h"
#include "engine/core/Describe.h"
#include "foundation/serialiser/DictSerialiser.h"

void ClanLeagueParams::TitanPoints::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("finish", m_finishPoints);
    serialiser.Serialise("health", m_healthPoints);
}

void ClanLeagueParams::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("war_win_points", m_warWinPoints);
    serialiser.Serialise("war_kill_points", m_warKillPoints);
    serialiser.Serialise("titan_points", m_titanPoints);
    serialiser.Serialise("reward_cutoff_days", m_rewardCutoffDays);
    serialiser.Serialise("points_divide", m_seasonPointsDivide);
}

const bool ClanLeagueParams::g_described = engine::Describe<ClanLeagueParams>("ClanLeagueParams");
