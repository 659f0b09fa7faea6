#pragma once
// After a purchase, or when an offer has just come, a press still means what was there before, for a moment.
#include "engine/core/World.h"

class PurchasePause {
public:
    void Begin() { m_end = Now() + SECONDS; }
    bool IsRunning() const { return Now() < m_end; }

private:
    static constexpr double SECONDS = 0.8;
    static double Now() { return engine::World::Current().GetClock().RealTime(); }
    double m_end = 0;
};
