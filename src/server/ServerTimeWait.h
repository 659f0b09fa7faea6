#pragma once
// Lets a task wait for a moment of the server's time, however many days away:
//
//     co_await ServerTimeAfter(collectTime);
#include "engine/core/Task.h"
#include "server/ServerTime.h"

inline auto ServerTimeAfter(double time)
{
    return engine::Until([time] { return ServerTime::GetCurrentTimeInSeconds() > time; });
}
