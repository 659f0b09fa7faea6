#pragma once
// What the black market sells today.
#include "engine/core/Object.h"

class BlackMarketData : public engine::Object {
public:
    void Destroy() {}
};
