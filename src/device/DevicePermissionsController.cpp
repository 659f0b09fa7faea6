#include "device/DevicePermissionsController.h"
#include "engine/core/Describe.h"

const bool DevicePermissionsController::g_described = engine::Describe<DevicePermissionsController>("DevicePermissionsController");
