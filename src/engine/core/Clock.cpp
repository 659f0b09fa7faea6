#include "engine/core/Clock.h"
#include <chrono>

namespace engine {

template <class C> static double Now() { return std::chrono::duration<double>(C::now().time_since_epoch()).count(); }

Clock::Clock(bool isVirtual)
    : m_utcStart(Now<std::chrono::system_clock>()), m_realStart(Now<std::chrono::steady_clock>()), m_isVirtual(isVirtual)
{
}

double Clock::RealTime() const { return m_isVirtual ? m_unscaledTime : Now<std::chrono::steady_clock>() - m_realStart; }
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
