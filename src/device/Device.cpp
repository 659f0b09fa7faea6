#include "device/Device.h"
#include "engine/core/WorldLocal.h"

static const engine::WorldLocal<DeviceBase> g_instance;

DeviceBase& Device::Instance() { return *g_instance; }
