#include "gamedata/clan/WarParams.h"
#include "engine/core/Describe.h"
#include "foundation/serialiser/DictSerialiser.h"

void WarParams::BuffLevel::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("strength", m_strength);
    serialiser.Serialise("turns", m_numTurns);
}

void WarParams::Buff::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("buff", m_buff);
    serialiser.Serialise("levels", m_levels);
    serialiser.Serialise("effect", m_effect);
    serialiser.Serialise("multiply_by_activations", m_multiplyEffectByActivations);
    serialiser.Serialise("visual", m_visual);
}

void WarParams::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("war_hours", m_warHours);
    serialiser.Serialise("preparation_hours", m_preparationHours);
    serialiser.Serialise("matchmake_hours", m_matchmakeHours);
    serialiser.Serialise("fuel_refill_hours", m_fuelRefillHours);
    serialiser.Serialise("set_team_reminder_hours", m_setTeamReminderHours);
    serialiser.Serialise("base_respawn_hours", m_baseRespawnHours);
    serialiser.Serialise("respawn_hours_per_defeat", m_respawnHoursPerDefeat);
    serialiser.Serialise("poll_frequency", m_pollingUpdateFrequency);
    serialiser.Serialise("socket_frequency", m_socketUpdateFrequency);
    serialiser.Serialise("points_percent_for_win", m_pointsPercentageForWin);
    serialiser.Serialise("buff_stats", m_buffStats);
    serialiser.Serialise("target_chest_points", m_targetChestPoints);
    serialiser.Serialise("min_kp_entry_level", m_minimumKingpinLevel);
    serialiser.Serialise("delay_finished_kp_entry_entry_hours", m_delayFinishedKPEntryHours);
    serialiser.Serialise("finished_to_inactive_hours", m_finishedToInactiveHours);
    serialiser.Serialise("attack_time", m_attackTime);
}

const bool WarParams::g_described = engine::Describe<WarParams>("WarParams");
