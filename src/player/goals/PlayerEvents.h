#pragma once
// Quests that are open for a time.
#include "engine/core/Object.h"

class PlayerEvents : public engine::Object {
public:
    void Destroy() {}
};
