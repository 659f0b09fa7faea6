#pragma once
// How many frames a second the game draws, as the mean of 15 samples. The developers' panel shows it in the corner.
#include "engine/core/Component.h"
#include "engine/picture/Color32.h"
#include <array>
#include <string>

namespace ZT {

class DebugFpsCounter : public engine::Component {
public:
    static constexpr int BUFFER_SIZE = 15;
    int m_goodFps = 30; // from which on it is green
    engine::Rect m_position{0, 0, 100, 100};

    void AddSample(double frameSeconds);
    const std::string& Text() const { return m_fpsText; }
    engine::Color32 TextColor() const { return m_color; }
    void OnEnable() override;

private:
    engine::Task Count();
    std::array<int, BUFFER_SIZE> m_buffer{}; // 0: not written yet, or a frame of more than a second
    size_t m_bufferIndex = 0;
    std::string m_fpsText = "0.00";
    engine::Color32 m_color;
    static const bool g_described;
};

}
