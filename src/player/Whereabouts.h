#pragma once
// Where in the game the player is, as far as his state needs to know. Without levels he is always in the front end.
#include "foundation/Around.h"

class Whereabouts : public Around<Whereabouts> {
public:
    virtual ~Whereabouts() = default;

    virtual bool IsInFrontend() const { return true; }
    virtual bool IsInMission() const { return false; }
};
