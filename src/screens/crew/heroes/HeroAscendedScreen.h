#pragma once
// The lift has arrived: what the ascension has changed.
#include "player/roster/RosterData.h"
#include "ui/screens/SingletonFEScreen.h"

class HeroAscendedScreen : public ZT::SingletonFEScreen<HeroAscendedScreen> {
public:
    static constexpr const char* OPENED_BY = "ON_ASCEND";
    void Init(const RosterData::HeroPtr& hero, int attackDelta, int defenseDelta, int healthDelta); // after it has gone up
    void OnExitScreen();

private:
    static const bool g_described;
};
