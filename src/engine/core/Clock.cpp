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

static double Utc() { return std::chrono::duration<double>(std::chrono::system_clock::now().time_since_epoch()).count(); }

Clock::Clock(bool isVirtual) : m_utcStart(Utc()), m_realStart(SinceBoot()), m_isVirtual(isVirtual) {}

double Clock::RealTime() const { return m_isVirtual ? m_unscaledTime : SinceBoot() - m_realStart; }
double Clock::UtcSeconds() const { return m_utcStart + RealTime(); }

void Clock::Advance(double seconds)
{
    ++m_frame;
    m_unscaledDelta = seconds;
    m_unscaledTime += seconds;
    m_delta = (m_isVirtual ? seconds : std::min(seconds, LONGEST_FRAME)) * m_timeScale;
    m_time += m_delta;

    m_fixedDue += m_delta;
    const double most = m_fixedStep > 0 ? std::max(LONGEST_FIXED_TIME, m_fixedStep) : 0;
    if (m_fixedDue <= most) return;
    m_fixedTime += m_fixedDue - most;
    m_fixedDue = most;
}

bool Clock::TakeFixedStep()
{
    if (m_fixedStep <= 0 || m_timeScale <= 0 || m_fixedDue < m_fixedStep) return false;
    m_fixedDue -= m_fixedStep;
    m_fixedTime += m_fixedStep;
    return true;
}

}
