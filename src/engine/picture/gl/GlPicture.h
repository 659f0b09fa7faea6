#pragma once
// Draws with OpenGL ES 3, in a window or off screen.
#include "engine/picture/gl/GlCanvases.h"
#include "engine/picture/gl/GlCopy.h"
#include "engine/picture/gl/GlFrame.h"
#include "engine/picture/gl/GlWorld.h"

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
    void Draw(Camera& camera) override;
    void Copy(Texture& from, Texture* to, const Material* material) override;
    void Prepare(Texture& texture) override;
    using Picture::Draw;
    bool IsAtRest(const UiBatch& batch) const override { return m_canvases.IsAtRest(batch); }
    void SetQuality(const Quality& quality) override;

private:
    void DrawAll(int times);
    void Finish(Camera& camera);
    void BindImage(Texture& image);
    void ShowInWindow();
    void Pace();

    std::shared_ptr<GlContext> m_context;
    GlDevice m_device;
    GlCanvases m_canvases;
    GlWorld m_world;
    GlCopy m_copy;
    GlFrame m_screen, m_seen;                         // what a camera draws into
    std::array<std::shared_ptr<Texture>, 3> m_images; // what cameras saw, on its way through their effects
    std::shared_ptr<Texture> m_halfBlurred;
    Rect m_onScreen; // where the camera at work shows it
    int m_times = 1; // as large as usual
    std::chrono::steady_clock::time_point m_nextFrame;
};

}
