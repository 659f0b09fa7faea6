#pragma once
// Lets a task wait for a moment of the server's time, however many days away. It takes at least a frame, so that what refreshes itself at a
// moment that is past already doesn't do so without end:
//
//     co_await ServerTimeAfter(collectTime);
#include "engine/core/Task.h"
#include "server/ServerTime.h"

inline auto ServerTimeAfter(double time)
{
    return engine::Until(
        [time, isLater = false]() mutable { return std::exchange(isLater, true) && ServerTime::GetCurrentTimeInSeconds() > time; });
}
