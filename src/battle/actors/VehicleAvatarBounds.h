#pragma once
// Marks the part of an enemy's plinth from which its card comes flying.
#include "engine/core/Component.h"

class VehicleAvatarBounds : public engine::Component {
private:
    static const bool g_described;
};
