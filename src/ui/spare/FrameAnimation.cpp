#include "ui/spare/FrameAnimation.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "engine/ui/graphics/RawImage.h"

void FrameAnimation::Awake()
{
    m_image = Get<engine::RawImage>();
    if (m_image)
        ShowFrame();
    else
        SetEnabled(false);
}

void FrameAnimation::OnEnable()
{
    if (m_autoPlay) Play();
}

void FrameAnimation::Play(engine::Action<> finishedCallback)
{
    m_finishedCallback = std::move(finishedCallback);
    m_timer = 0;
    m_frame = 0;
    m_lastFrame = -1;
    m_isPlaying = true;
}

void FrameAnimation::ShowFrame()
{
    const int shown = std::max(0, std::min(m_frame, m_frameCount - 1));
    const float width = 1 / float(m_columns), height = 1 / float(m_rows);
    m_image->SetUvRect({float(shown % m_columns) * width, 1 - float(shown / m_columns + 1) * height, width, height});
    m_lastFrame = m_frame;
}

void FrameAnimation::Update()
{
    if (!m_isPlaying || !m_image) return;
    if (m_frame != m_lastFrame) ShowFrame();
    if (m_frame >= m_frameCount) {
        if (m_mode == eMode::PlayOnce) {
            m_isPlaying = false; // the last one stays
            return std::exchange(m_finishedCallback, {})();
        }
        m_frame = 0;
    }
    m_timer += engine::World::Current().DeltaTime();
    for (; m_frameDuration > 0 && m_timer >= m_frameDuration; m_timer -= m_frameDuration) ++m_frame;
}

const bool FrameAnimation::g_described = engine::Describe<FrameAnimation>("FrameAnimation")
                                             .Set<&FrameAnimation::m_columns>("columns")
                                             .Set<&FrameAnimation::m_rows>("rows")
                                             .Set<&FrameAnimation::m_frameCount>("frames")
                                             .Set<&FrameAnimation::m_frameDuration>("frame_time")
                                             .Set<&FrameAnimation::m_mode>("mode")
                                             .Set<&FrameAnimation::m_autoPlay>("auto");
