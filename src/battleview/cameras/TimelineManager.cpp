#include "battleview/cameras/TimelineManager.h"
#include "engine/core/Describe.h"
#include "engine/motion/TimelinePlayer.h"
#include "foundation/Debug.h"

using engine::Ref;
using engine::TimelinePlayer;

namespace ZT::CameraManager {

Ref<TimelinePlayer> TimelineManager::GetChildTimeline(const std::string& timelineName) const
{
    if (const auto child = Owner().Find(timelineName)) return child->Get<TimelinePlayer>();
    Debug::LogErrorFormat("Failed to find timeline {}", timelineName);
    return {};
}

Ref<TimelinePlayer> TimelineManager::StartTimeline(const std::string& timelineName)
{
    const Ref<TimelinePlayer> timeline = GetChildTimeline(timelineName);
    if (!timeline) return {};
    timeline->SetTime(0);
    timeline->Play();
    return timeline;
}

void TimelineManager::StopTimeline(const std::string& timelineName)
{
    if (const Ref<TimelinePlayer> timeline = GetChildTimeline(timelineName)) timeline->Stop();
}

const bool TimelineManager::g_described = engine::Describe<TimelineManager>("ZT.CameraManager.TimelineManager");

}
