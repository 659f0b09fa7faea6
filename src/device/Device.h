#pragma once
#include "device/DeviceBase.h"

// Holds the one device.
class Device {
public:
    static DeviceBase& Instance();
};
