#include "engine/core/Clock.h"
#include <chrono>
#include <ctime>

namespace engine {

// Never jumps, and goes on while the machine sleeps.
static double SinceBoot()
{
    timespec now{};
    clock_gettime(CLOCK_BOOTTIME, &now);
    return double(now.tv_sec) + double(now.tv_nsec) * 1e-9;
}

// Time goes by in parts so small that they don't matter. Their sums are exact for a day and more, so that what happens doesn't depend on how
// long the game runs already. A frame is rounded up: ten of a tenth are a second.
static constexpr double PART = 1 / double(1ull << 36); // of a second
static double ToParts(double seconds)
{
    constexpr double LARGE = 1.5 * double(1ull << 16); // beside it a number has no room for less than a part
    return seconds + LARGE - LARGE;
}
static double RoundUp(double seconds) { return ToParts(seconds + PART * 0.499); }
static double RoundDown(double seconds) { return ToParts(seconds - PART * 0.499); }

static double Utc() { return std::chrono::duration<double>(std::chrono::system_clock::now().time_since_epoch()).count(); }

Clock::Clock(bool isVirtual) : m_utcStart(Utc()), m_realStart(SinceBoot()), m_isVirtual(isVirtual) {}

double Clock::RealTime() const { return m_isVirtual ? m_unscaledTime : SinceBoot() - m_realStart; }
double Clock::UtcSeconds() const { return m_utcStart + RealTime(); }

void Clock::Advance(double seconds)
{
    ++m_frame;
    seconds = RoundUp(seconds);
    m_unscaledDelta = seconds;
    m_unscaledTime += seconds;
    m_delta = RoundUp((m_isVirtual ? seconds : std::min(seconds, LONGEST_FRAME)) * m_timeScale);
    m_time += m_delta;

    m_fixedDue += m_delta;
    const double most = m_fixedStep > 0 ? std::max(LONGEST_FIXED_TIME, m_fixedStep) : 0;
    if (m_fixedDue <= most) return;
    m_fixedTime += m_fixedDue - most;
    m_fixedDue = most;
}

bool Clock::TakeFixedStep()
{
    const double step = RoundDown(m_fixedStep);
    if (step <= 0 || m_timeScale <= 0 || m_fixedDue < step) return false;
    m_fixedDue -= step;
    m_fixedTime += step;
    return true;
}

}
