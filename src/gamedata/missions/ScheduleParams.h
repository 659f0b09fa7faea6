#pragma once
// The table of what the server does when, and of the ends of seasons. The game reads only those.
#include "gamedata/missions/ScheduledJobs.h"
#include "gamedata/ServerGameParamsEntry.h"

class ScheduleParams : public ServerGameParamsEntry {
public:
    std::vector<SimpleScheduledJobDefinition> m_jobs;
    std::vector<InboxJobScheduledJobDefinition> m_inboxJobs;
    std::vector<ContextualEventScheduledJobDefinition> m_contextualEventJobs;
    std::vector<int> m_raidSeasonEndTimes, m_clanSeasonEndTimes; // UTC seconds since 1970

    std::string_view GetGameDataId() const override { return "schedule"; }
    void Serialise(ZT::DictSerialiser& serialiser) override;

private:
    static const bool g_described;
};
