#pragma once
// What the device can do, as the rest of the game asks for it.
#include "gamedata/GameEnums.h"

class DeviceSettings {
public:
    static float FixedDeltaTime() { return 0.032f; }                                       // seconds of a physics step at the usual speed
    static eDevicePerformance CurrentPerformance() { return eDevicePerformance::UNKNOWN; } // nobody has rated it yet
    static void ApplyResolutionCap() {}
    static void ApplyFramerateCap(bool isFrontend) { (void)isFrontend; }
};
