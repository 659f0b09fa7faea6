#pragma once
// Offers that the player may see now.
#include "engine/core/Object.h"

class PlayerOffers : public engine::Object {
public:
    void Destroy() {}
    void Login() {}
};
