#include "localserver/ServerClock.h"

using engine::Value;

static constexpr double FIRST_DAY = 1'767'225'600; // of the game, in 2026. A machine that has lost its clock believes in 1970.
static constexpr double LAST_DAY = 4'900'000'000;  // in 2125: a machine that believes in a later one doesn't know the time
static constexpr double DAY = 86400;

static Value ToValue(const ServerClock::Leap& leap) { return Value::NewList({leap.from, leap.to, leap.by}); }
static ServerClock::Leap ToLeap(const Value& list)
{
    return list.Size() == 3 ? ServerClock::Leap{list[size_t(0)].AsDouble(), list[1].AsDouble(), list[2].AsDouble()} : ServerClock::Leap{};
}

ServerClock::ServerClock(std::function<double()> utc, double speed, const Value& kept)
    : m_utc(std::move(utc)), m_speed(speed), m_time(kept["time"].AsDouble()), m_since(kept["utc"].AsDouble())
{
    if (m_time == 0 || std::max(m_time, m_since) >= LAST_DAY) m_time = m_since = std::max(Utc(), FIRST_DAY);
    m_latest = m_since;
    m_behind = kept["behind"].AsDouble();
    m_leap = ToLeap(kept["leap"]);
    m_beforeLeap = kept["before_leap"].AsDouble();
    m_falseLeap = ToLeap(kept["false_leap"]);
    Jump(Utc() - m_latest); // while the server didn't run
}

void ServerClock::Note(const Value& kept)
{
    kept.Set("time", Now());
    kept.Set("utc", m_latest);
    kept.Set("behind", m_behind);
    kept.Set("leap", ToValue(m_leap));
    kept.Set("before_leap", m_beforeLeap);
    kept.Set("false_leap", ToValue(m_falseLeap));
}

// Who doesn't know the time stands still.
double ServerClock::Utc() const
{
    const double utc = m_utc();
    return utc < LAST_DAY ? utc : m_latest;
}

double ServerClock::Now()
{
    const double passed = Utc() - m_latest;
    if (passed < 0 || passed > DAY || (m_behind > 0 && passed >= m_behind))
        Jump(passed);
    else
        m_latest += passed;
    return m_time + (m_latest - m_since) * m_speed;
}

void ServerClock::NotBefore(double time)
{
    if (time < LAST_DAY) LetPass(std::max(time - Now(), 0.));
}

void ServerClock::Jump(double seconds)
{
    const double before = m_latest;
    m_time += (before - m_since) * m_speed;
    m_since = m_latest = before + seconds;
    if (seconds < 0) {
        const bool wasLeapFalse = m_latest >= m_beforeLeap && -seconds > (m_leap.to - m_leap.from) / 2;
        if (m_leap.to > 0 && wasLeapFalse) {
            // Since the clock was last right, so much has truly passed but for what has passed since the leap.
            const double missed = std::max(m_latest - m_beforeLeap - (m_time - m_leap.to), 0.);
            m_time += missed;
            m_falseLeap = {m_leap.from, m_leap.to, missed - seconds};
            m_leap = {};
        } else
            m_behind -= seconds;
        return;
    }
    if (seconds >= m_behind) seconds -= std::exchange(m_behind, 0); // the clock was behind, and is right again
    if (seconds > DAY) {
        m_leap = {m_time, m_time + seconds};
        m_beforeLeap = before;
    }
    m_time += seconds;
}
