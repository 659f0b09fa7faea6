#pragma once
// An OpenGL ES 3 context with its window, or off screen without any display.
#include <memory>

struct SDL_Window;

namespace engine {

class GlContext {
public:
    static std::shared_ptr<GlContext> OpenWindow(const char* title, int width, int height); // both throw what went wrong
    static std::shared_ptr<GlContext> OpenOffScreen();
    virtual ~GlContext() = default;
    void MakeCurrent();                                               // cheap when it is already
    static bool MakeCurrent(const std::weak_ptr<GlContext>& context); // false when it is gone, and all its names with it
    virtual SDL_Window* Window() const { return nullptr; }
    bool HasCard() const { return m_hasCard; } // else the processor draws
    // There is no card, and the processor draws upright rectangles several times as fast when a frame keeps blue before red and has no
    // depths, its pictures keep their colours in the same order, and few rectangles come at a time.
    bool HasFastRectangles() const { return m_hasFastRectangles; }
    virtual void Show() {} // what was drawn
    // Only that part of it, from the bottom left; false when this driver can't: then all has to be shown.
    virtual bool ShowPart(int x, int y, int width, int height) { return (void)x, (void)y, (void)width, (void)height, false; }
    virtual void SetVsync(int refreshes) { (void)refreshes; }

protected:
    virtual void Bind() = 0;
    void Forget(); // before the context goes

private:
    bool m_isKnown = false, m_hasCard = true, m_hasFastRectangles = false;
};

}
