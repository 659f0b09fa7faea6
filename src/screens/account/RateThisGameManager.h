#pragma once
// Asks players who like the game to rate it. So far nobody is asked.
#include "foundation/scene/SceneSingleton.h"

class RateThisGameManager : public ZT::SceneSingleton<RateThisGameManager> {
public:
    void Show(bool force) { (void)force; } // if it is time, or in any case

private:
    static const bool g_described;
};
