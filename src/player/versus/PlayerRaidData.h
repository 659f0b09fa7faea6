#pragma once
// The player's raids. So far nobody raids.
#include "engine/core/Object.h"

class PlayerRaidData : public engine::Object {
public:
    void Destroy() {}
};
