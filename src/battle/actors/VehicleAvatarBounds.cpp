#include "battle/actors/VehicleAvatarBounds.h"
#include "engine/core/Describe.h"

const bool VehicleAvatarBounds::g_described = engine::Describe<VehicleAvatarBounds>("VehicleAvatarBounds");
