#pragma once
// What the server is told about the game and the device that it runs on.
#include "engine/core/Value.h"

class DeviceReport {
public:
    static void AddIdentity(const engine::Value& body); // "device_id", "platform", "gv", "lang", and "mac" when there is one
    static void AddPlace(const engine::Value& body);    // "geo_lon_lat", when it is known
    static void AddAll(const engine::Value& body);      // both, and what a login tells besides
};
