#pragma once
// The server's time, by which every timer of the players runs. It never goes back, and goes on at its usual pace whatever happens to the
// machine's clock: one that was set wrong and is right again has neither stopped the time nor taken anything away.
#include "engine/core/Value.h"
#include <functional>

class ServerClock {
public:
    // The machine's Unix seconds, and what it noted when the server ran last
    ServerClock(std::function<double()> utc, double speed, const engine::Value& kept);

    double Now();
    void LetPass(double seconds) { m_time += seconds; }
    void NotBefore(double time);
    void Note(const engine::Value& kept);

    // The latest time that passed by the machine's clock alone, which was far ahead and has been put right. None when "to" is 0.
    struct Leap {
        double from = 0, to = 0; // by this clock
        double by = 0;           // seconds that were none
    };
    Leap FalseLeap() const { return m_falseLeap; }

private:
    double Utc() const;
    void Jump(double seconds);
    const std::function<double()> m_utc;
    const double m_speed;
    double m_time, m_since;  // this was the time when the machine's clock showed that
    double m_latest = 0;     // of the machine's clock
    double m_behind = 0;     // seconds by which it has gone back, and may come forward again
    Leap m_leap;             // the latest one ahead, which may still turn out to be false
    double m_beforeLeap = 0; // by the machine's clock
    Leap m_falseLeap;
};
