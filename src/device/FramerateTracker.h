#pragma once
// Measures how smoothly battles run. It notes a sum and the extremes, no list; the time between two stages doesn't count.
#include "engine/core/Enum.h"
#include "engine/core/Value.h"
#include "foundation/Around.h"
#include "foundation/scene/SceneSingleton.h"

class MeasuredBattle : public Around<MeasuredBattle> {
public:
    virtual ~MeasuredBattle() = default;

    virtual bool IsOver() const { return true; }
    virtual bool IsStageFinished() const { return true; }
    virtual void AddFacts(const engine::Value& /*facts*/) const {} // where it is
};

class FramerateTracker : public ZT::SceneSingleton<FramerateTracker> {
public:
    enum class eFramerateBracket { UNKNOWN, _0_10, _10_15, _15_20, _20_25, _25_30, _30_60 };
    eFramerateBracket m_currentBracket = eFramerateBracket::UNKNOWN;
    float m_totalTime = 0; // seconds

    void Begin(); // a battle
    void End() { m_started = false; }
    void SendAnalytics(); // about a battle that was long enough
    float GetAverageFPS();
    float GetMinFPS() const { return m_samples && m_maxDt > 0 ? 1 / m_maxDt : 0; }
    float GetMaxFPS() const { return m_samples && m_minDt > 0 ? 1 / m_minDt : 0; }
    float GetTotalGameplayTime() const { return m_totalTime; }

    void Start() override;
    void Update() override;

private:
    bool m_started = false;
    int m_samples = 0;
    float m_minDt = 0, m_maxDt = 0; // seconds
    static const bool g_described;
};
ENUM_NAMES(FramerateTracker::eFramerateBracket, UNKNOWN, _0_10, _10_15, _15_20, _20_25, _25_30, _30_60)
