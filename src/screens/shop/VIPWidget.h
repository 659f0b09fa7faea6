#pragma once
// Where the base hands out the gifts of the VIPs. So far it only marks the place.
#include "engine/core/Component.h"

class VIPWidget : public engine::Component {
    static const bool g_described;
};
