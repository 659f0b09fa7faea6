#pragma once
// Measures how smoothly battles run. So far there is no instance.
#include "engine/core/Enum.h"
#include "foundation/scene/SceneSingleton.h"

class FramerateTracker : public ZT::SceneSingleton<FramerateTracker> {
public:
    enum class eFramerateBracket { UNKNOWN, _0_10, _10_15, _15_20, _20_25, _25_30, _30_60 };
    eFramerateBracket m_currentBracket = eFramerateBracket::UNKNOWN;
    float m_totalTime = 0; // seconds
    float GetAverageFPS() const { return 0; }
    float GetMinFPS() const { return 0; }
};
ENUM_NAMES(FramerateTracker::eFramerateBracket, UNKNOWN, _0_10, _10_15, _15_20, _20_25, _25_30, _30_60)
