#pragma once
// The world's time. With a virtual clock real time passes only by steps, so that a test of a long wait takes no time.
#include <cstdint>

namespace engine {

class Clock {
public:
    static constexpr double LONGEST_FRAME = 0.1;       // of game time: after a stall, everything goes on from where it was seen last
    static constexpr double LONGEST_FIXED_TIME = 0.25; // a stall isn't caught up with step by step

    explicit Clock(bool isVirtual);
    double Time() const { return m_time; }             // scaled game time in seconds
    float DeltaTime() const { return float(m_delta); } // of the frame; a fixed step lasts FixedStep()
    double UnscaledTime() const { return m_unscaledTime; }
    float UnscaledDeltaTime() const { return float(m_unscaledDelta); }
    double RealTime() const;   // since the start
    double UtcSeconds() const; // since 1970
    void SetUtc(double seconds) { m_utcStart = seconds - RealTime(); }
    uint64_t Frame() const { return m_frame; }
    double TimeScale() const { return m_timeScale; }
    void SetTimeScale(double scale) { m_timeScale = scale; }
    double FixedStep() const { return m_fixedStep; }
    void SetFixedStep(double seconds) { m_fixedStep = seconds; } // 0: no fixed steps
    double FixedTime() const { return m_fixedTime; }             // the game time that the fixed steps have come to

private:
    friend class World;
    void Advance(double seconds);
    bool TakeFixedStep();
    double m_time = 0, m_delta = 0, m_unscaledTime = 0, m_unscaledDelta = 0, m_fixedTime = 0, m_fixedDue = 0;
    double m_timeScale = 1, m_fixedStep = 0.032, m_utcStart = 0, m_realStart = 0;
    uint64_t m_frame = 0;
    bool m_isVirtual;
};

}
