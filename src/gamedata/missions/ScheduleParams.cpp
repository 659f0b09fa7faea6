#include "gamedata/missions/ScheduleParams.h"
#include "engine/core/Describe.h"
#include "foundation/serialiser/DictSerialiser.h"

void ScheduleParams::Serialise(ZT::DictSerialiser& serialiser)
{
    if (serialiser.IsWriting()) {
        engine::Value jobs = engine::Value::NewList();
        for (const auto& job : m_jobs) jobs.Add(serialiser.GenericWrite(job));
        for (const auto& job : m_inboxJobs) jobs.Add(serialiser.GenericWrite(job));
        for (const auto& job : m_contextualEventJobs) jobs.Add(serialiser.GenericWrite(job));
        serialiser.Serialise("jobs", jobs);
    }
    serialiser.Serialise("raid_season_end_times", m_raidSeasonEndTimes);
    serialiser.Serialise("clan_season_end_times", m_clanSeasonEndTimes);
}

const bool ScheduleParams::g_described = engine::Describe<ScheduleParams>("ScheduleParams");
