/*
 * Keeps the callers in a list until the one check has answered, then calls them with the result;
 * later callers get the stored status at once.
 */
#include "platform/analytics/CloudSuiteDependencyCheck.h"
#include "platform/clients/ICloudSuite.h"
#include "platform/core/OrvaneCore.h"
#include <fmt/format.h>

using Status = ICloudSuite::DependencyStatus;

namespace {
struct State {
    bool m_isStarted = false;
    std::optional<Status> m_status; // once it is known
    std::vector<engine::Action<bool>> m_waiting;
};
const engine::WorldLocal<State> g_state;
}

static void Complete(Status status)
{
    g_state->m_status = status;
    if (status != Status::Available)
        OrvaneCore::LogError(fmt::format("Could not resolve all CloudSuite dependencies: {}", engine::EnumText(status)));
    // The list is taken out first, so a callback may ask again while the loop runs: it finds the
    // status set and is answered directly.
    for (const engine::Action<bool>& onComplete : std::exchange(g_state->m_waiting, {})) onComplete(status == Status::Available);
}

void CloudSuiteDependencyCheck::StartDependencyCheck(engine::Action<bool> onComplete)
{
    if (g_state->m_status) return onComplete(*g_state->m_status == Status::Available);
    // Queued before the check begins, so that an immediate answer finds it.
    g_state->m_waiting.push_back(std::move(onComplete));
    if (!std::exchange(g_state->m_isStarted, true)) ICloudSuite::Current().CheckDependencies(&Complete);
}
