#pragma once
// What the server is told about the game and the device that it runs on.
#include "engine/core/Value.h"

class DeviceReport {
public:
    static void AddIdentity(const engine::Value& body);               // "device_id", "platform", "gv", "lang"
    static void AddMacAddress(const engine::Value& body);             // "mac", when there is one
    static void AddPlace(const engine::Value& body);                  // "geo_lon_lat", when it is known
    static void AddModel(const engine::Value& body);                  // "device_model"
    static void AddDevice(const engine::Value& body, bool withModel); // all of these but the first, its screen, memory and system
};
