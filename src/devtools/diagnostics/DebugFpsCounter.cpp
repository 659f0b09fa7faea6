/*
 * Samples the frame time about ten times a second into a ring of 15 and turns the mean into a text
 * and a colour.
 */
#include "devtools/diagnostics/DebugFpsCounter.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include <numeric>

namespace ZT {

void DebugFpsCounter::OnEnable() { StartTask(Count()); }

engine::Task DebugFpsCounter::Count()
{
    while (true) {
        AddSample(engine::World::Current().GetClock().UnscaledDeltaTime());
        co_await engine::Seconds(0.1);
    }
}

void DebugFpsCounter::AddSample(double frameSeconds)
{
    // The cap keeps a tiny frame time from overflowing int.
    m_buffer[m_bufferIndex] = frameSeconds > 0 ? int(std::min(1 / frameSeconds, 1e6)) : 0;
    m_bufferIndex = (m_bufferIndex + 1) % m_buffer.size();
    // Zeros are left out of the divisor: three samples of 60 give 180 / 3 = 60. The lower bound of
    // 1 covers an empty ring.
    const int known = BUFFER_SIZE - int(std::ranges::count(m_buffer, 0));
    const int average = std::accumulate(m_buffer.begin(), m_buffer.end(), 0) / std::max(1, known);
    m_fpsText = fmt::format("{:02}", average);
    const float quality = std::clamp(float(average) / float(m_goodFps), 0.f, 1.f);
    m_color = engine::Color{1 - quality * 0.65f, 0.3f + quality * 0.65f, 0.35f, 1}; // from red to green
}

const bool DebugFpsCounter::g_described = engine::Describe<DebugFpsCounter>("ZT.DebugFpsCounter");

}
