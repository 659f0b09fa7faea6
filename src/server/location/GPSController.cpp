#include "server/location/GPSController.h"
#include "engine/core/Describe.h"

const bool GPSController::g_described = engine::Describe<GPSController>("GPSController");
