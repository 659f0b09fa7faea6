#pragma once
// Draws with OpenGL ES 3, in a window or off screen.
#include "engine/picture/GlCanvases.h"
#include "engine/picture/GlFrame.h"

namespace engine {

class GlPicture : public Picture {
public:
    explicit GlPicture(std::shared_ptr<GlContext> context);
    ~GlPicture() override;
    void SetSize(int width, int height) override;
    float Density() const override;
    SDL_Window* Window() const override { return m_context->Window(); }
    bool IsReal() const override { return true; }
    void DrawFrame() override;
    Pixels Capture(int times) override;
    void Draw(UiBatch& batch, const Matrix4& toScreen) override;
    using Picture::Draw;
    void SetQuality(const Quality& quality) override;

private:
    void DrawAll(int times);
    void ShowInWindow();
    void Pace();

    std::shared_ptr<GlContext> m_context;
    GlDevice m_device;
    GlCanvases m_canvases;
    GlFrame m_screen;
    std::chrono::steady_clock::time_point m_nextFrame;
};

}
