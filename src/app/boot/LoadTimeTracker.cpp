#include "app/boot/LoadTimeTracker.h"
#include "engine/core/World.h"
#include "gamedata/settings/ClientTweakParams.h"
#include "report/Analytics.h"

static const engine::WorldLocal<int> g_steps;

int LoadTimeTracker::StepsSoFar() { return *g_steps; }

void LoadTimeTracker::Track(std::string_view id)
{
    ++*g_steps;
    m_trackedTimes.push_back({std::string(id), float(engine::World::Current().GetClock().RealTime())});
}

void LoadTimeTracker::Log(std::string_view logEvent) const
{
    const auto tweaks = ClientTweakParams::Instance();
    if (!tweaks || !tweaks->m_logLoadTimes) return;
    const engine::Value parameters = engine::Value::NewObject();
    for (size_t i = 1; i < m_trackedTimes.size(); ++i)
        parameters.Set(fmt::format("{:02}_{}", i, m_trackedTimes[i].m_id), m_trackedTimes[i].m_time - m_trackedTimes[i - 1].m_time);
    if (!m_trackedTimes.empty()) {
        parameters.Set("start", m_trackedTimes.front().m_time);
        parameters.Set("total", m_trackedTimes.back().m_time - m_trackedTimes.front().m_time);
    }
    Analytics::Log(logEvent, parameters);
}
