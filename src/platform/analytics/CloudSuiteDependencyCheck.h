#pragma once
// Asks once whether the cloud suite can run on this device, for any number of callers. All are answered, in the order in which they asked.
#include "engine/core/Event.h"

class CloudSuiteDependencyCheck {
public:
    static void StartDependencyCheck(engine::Action<bool> onComplete);
};
