#pragma once
// co_await ZT::WaitForRealtimeSeconds::Run(2);
#include "engine/core/Task.h"

namespace ZT {

class WaitForRealtimeSeconds {
public:
    static engine::Wait Run(float seconds) { return engine::RealSeconds(seconds); } // goes on while the game's time stands still
};

}
