#pragma once
// Steps through the cells of a sheet of pictures in the raw image on its object: row by row, from the top left.
#include "engine/core/Component.h"
#include "engine/core/Enum.h"
#include "engine/core/Event.h"

namespace engine {
class RawImage;
}

class FrameAnimation : public engine::Component {
public:
    enum class eMode : int32_t { PlayOnce, Loop };
    void Play(engine::Action<> finishedCallback = {}); // which a loop never calls

    void Awake() override;
    void OnEnable() override;
    void Update() override;

private:
    void ShowFrame();
    int m_columns = 1, m_rows = 1, m_frameCount = 1;
    float m_frameDuration = 0.1f; // seconds
    eMode m_mode = eMode::Loop;
    bool m_autoPlay = false;
    int m_frame = 0, m_lastFrame = -1; // as it shows
    engine::Ref<engine::RawImage> m_image;
    float m_timer = 0;
    bool m_isPlaying = false;
    engine::Action<> m_finishedCallback;
    static const bool g_described;
};
ENUM_NAMES(FrameAnimation::eMode, PlayOnce, Loop);
