#pragma once
// The timelines of a scene that graphs start by name: those of its object's children.
#include "foundation/scene/SceneSingleton.h"
#include <string>

namespace engine {
class TimelinePlayer;
}

namespace ZT::CameraManager {

class TimelineManager : public SceneSingleton<TimelineManager> {
public:
    engine::Ref<engine::TimelinePlayer> StartTimeline(const std::string& timelineName); // from its beginning; none when there is no such
    void StopTimeline(const std::string& timelineName);
    engine::Ref<engine::TimelinePlayer> GetChildTimeline(const std::string& timelineName) const;

private:
    static const bool g_described;
};

}
