#include "engine/picture/GlPicture.h"
#include <SDL.h>
#include <thread>

namespace engine {

static std::shared_ptr<GlContext> Current(std::shared_ptr<GlContext> context)
{
    context->MakeCurrent();
    return context;
}

GlPicture::GlPicture(std::shared_ptr<GlContext> context)
    : m_context(Current(std::move(context))), m_device(m_context, m_counts), m_canvases(m_device), m_screen(m_context)
{
}

GlPicture::~GlPicture() { m_context->MakeCurrent(); }

void GlPicture::SetSize(int width, int height)
{
    Picture::SetSize(std::max(width, 1), std::max(height, 1));
    int inWindow = 0, high = 0;
    if (!Window()) return;
    SDL_GL_GetDrawableSize(Window(), &inWindow, &high);
    if (inWindow != width || high != height) SDL_SetWindowSize(Window(), width, height);
}

float GlPicture::Density() const
{
    float density = 0;
    const int display = Window() ? SDL_GetWindowDisplayIndex(Window()) : -1;
    return display >= 0 && !SDL_GetDisplayDPI(display, &density, nullptr, nullptr) && density > 0 ? density : Picture::Density();
}

void GlPicture::SetQuality(const Quality& quality)
{
    Picture::SetQuality(quality);
    m_context->MakeCurrent();
    m_context->SetVsync(quality.m_vsyncCount > 0);
}

void GlPicture::DrawFrame()
{
    if (Window()) SDL_GL_GetDrawableSize(Window(), &m_width, &m_height);
    DrawAll(1);
    if (!Window()) return;
    ShowInWindow();
    Pace();
}

void GlPicture::DrawAll(int times)
{
    m_context->MakeCurrent();
    m_counts = {};
    m_screen.Resize(m_width * times, m_height * times, 0);
    m_screen.Bind();
    glClearColor(0, 0, 0, 1);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT);
    DrawLayers();
}

void GlPicture::ShowInWindow()
{
    glBindFramebuffer(GL_READ_FRAMEBUFFER, m_screen.Name());
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
    glBlitFramebuffer(0, 0, m_width, m_height, 0, 0, m_width, m_height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
    m_context->Show();
}

void GlPicture::Pace()
{
    if (m_quality.m_targetFrameRate <= 0) return;
    const auto now = std::chrono::steady_clock::now();
    if (m_nextFrame > now) std::this_thread::sleep_until(m_nextFrame);
    m_nextFrame = std::max(m_nextFrame, now) + std::chrono::nanoseconds(1'000'000'000 / m_quality.m_targetFrameRate);
}

Pixels GlPicture::Capture(int times)
{
    const Counts counts = m_counts;
    DrawAll(times);
    Pixels pixels(m_screen.Width(), m_screen.Height());
    glBindFramebuffer(GL_FRAMEBUFFER, m_screen.Name());
    glReadPixels(0, 0, pixels.m_width, pixels.m_height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.m_colors.data());
    m_counts = counts;
    return pixels;
}

void GlPicture::Draw(UiBatch& batch, const Matrix4& toScreen) { m_canvases.Draw(batch, toScreen, m_quality.m_textureLimit); }

}
