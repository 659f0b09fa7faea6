#include "engine/picture/gl/GlContext.h"
#include "engine/device/Machine.h"
#include <dlfcn.h>
#include <epoxy/egl.h>
#include <epoxy/gl.h>
#include <epoxy/glx.h>
#include <fmt/format.h>
#include <SDL.h>
#include <stdexcept>

namespace engine {

static constinit thread_local const GlContext* t_current = nullptr;

void GlContext::MakeCurrent()
{
    if (t_current == this) return;
    Bind();
    t_current = this;
    if (std::exchange(m_isKnown, true)) return;
    m_hasCard = !IsDrawnByProcessor(reinterpret_cast<const char*>(glGetString(GL_RENDERER)));
    m_hasFastRectangles = !m_hasCard && epoxy_has_gl_extension("GL_EXT_texture_format_BGRA8888");
}

bool GlContext::MakeCurrent(const std::weak_ptr<GlContext>& context)
{
    const std::shared_ptr<GlContext> held = context.lock();
    if (held) held->MakeCurrent();
    return bool(held);
}

void GlContext::Forget()
{
    if (t_current == this) t_current = nullptr;
}

class WindowContext : public GlContext {
public:
    WindowContext(const char* title, int width, int height)
    {
        if (Open(title, width, height)) return;
        SDL_SetHint(SDL_HINT_VIDEO_X11_FORCE_EGL, "1"); // some remote desktops draw in no other way
        if (!Open(title, width, height)) throw std::runtime_error("No window can open: " + m_fault);
    }
    ~WindowContext() override
    {
        Forget();
        Close();
    }
    SDL_Window* Window() const override { return m_window; }
    void Show() override { SDL_GL_SwapWindow(m_window); }
    // With a card the whole picture costs nothing, and waits for the screen. Without one each pixel is copied twice.
    bool ShowPart(int x, int y, int width, int height) override
    {
        if (m_showsParts) glXCopySubBufferMESA(glXGetCurrentDisplay(), glXGetCurrentDrawable(), x, y, width, height);
        return m_showsParts;
    }
    void SetVsync(int refreshes) override { SDL_GL_SetSwapInterval(refreshes); }

private:
    void Bind() override { SDL_GL_MakeCurrent(m_window, m_context); }
    static bool CanShowParts()
    {
        if (SDL_GetCurrentVideoDriver() != std::string_view("x11") || eglGetCurrentContext() != EGL_NO_CONTEXT) return false;
        Display* display = glXGetCurrentDisplay();
        return display && epoxy_has_glx_extension(display, DefaultScreen(display), "GLX_MESA_copy_sub_buffer");
    }
    // A window that is higher than a laptop's display would hide its buttons below it and its title above: it becomes smaller as a whole.
    static void FitDisplay(int& width, int& height)
    {
        constexpr int TITLE = 40; // pixels, of the desktop's bar over the window
        SDL_Rect free{};
        if (SDL_GetDisplayUsableBounds(0, &free) || free.w < 1 || free.h <= TITLE || (width <= free.w && height <= free.h)) return;
        const double part = std::min(double(free.w) / width, double(free.h - TITLE) / height);
        width = int(width * part);
        height = int(height * part);
    }
    bool Open(const char* title, int width, int height)
    {
        if (SDL_InitSubSystem(SDL_INIT_VIDEO)) throw std::runtime_error(fmt::format("no display: {}", SDL_GetError()));
        if (const std::string_view driver = SDL_GetCurrentVideoDriver(); driver == "offscreen" || driver == "dummy") {
            Close(); // it would run where nobody sees it
            throw std::runtime_error("The display can't be reached, so no window can open. Is DISPLAY right?");
        }
        FitDisplay(width, height);
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
        m_window = SDL_CreateWindow(title, SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height,
                                    SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
        m_context = m_window ? SDL_GL_CreateContext(m_window) : nullptr;
        if (m_context) {
            m_showsParts = IsDrawnByProcessor(reinterpret_cast<const char*>(glGetString(GL_RENDERER))) && CanShowParts();
            return true;
        }
        m_fault = SDL_GetError();
        Close();
        return false;
    }
    void Close()
    {
        if (m_context) SDL_GL_DeleteContext(m_context);
        if (m_window) SDL_DestroyWindow(m_window);
        m_window = nullptr;
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
    }
    std::string m_fault;
    SDL_Window* m_window = nullptr;
    SDL_GLContext m_context = nullptr;
    bool m_showsParts = false;
};

class OffScreenContext : public GlContext {
public:
    OffScreenContext()
    {
        // Whoever finds the driver's functions looks first whether this library is loaded, each time: in vain, that takes far longer.
        dlopen("libGL.so.1", RTLD_LAZY);
        m_display = eglGetPlatformDisplayEXT(EGL_PLATFORM_SURFACELESS_MESA, EGL_DEFAULT_DISPLAY, nullptr);
        const EGLint wanted[] = {EGL_RENDERABLE_TYPE, EGL_OPENGL_ES3_BIT, EGL_SURFACE_TYPE, EGL_PBUFFER_BIT, EGL_NONE};
        const EGLint version[] = {EGL_CONTEXT_MAJOR_VERSION, 3, EGL_NONE};
        EGLConfig config = nullptr;
        EGLint count = 0;
        if (!eglInitialize(m_display, nullptr, nullptr) || !eglBindAPI(EGL_OPENGL_ES_API) ||
            !eglChooseConfig(m_display, wanted, &config, 1, &count) || count < 1)
            throw std::runtime_error(fmt::format("no drawing off screen: error {:#x}", eglGetError()));
        m_context = eglCreateContext(m_display, config, EGL_NO_CONTEXT, version);
        if (m_context == EGL_NO_CONTEXT) throw std::runtime_error(fmt::format("no drawing off screen: error {:#x}", eglGetError()));
    }
    // The display stays open: it is one for the whole process, and other worlds may draw on it.
    ~OffScreenContext() override
    {
        Forget();
        eglMakeCurrent(m_display, EGL_NO_SURFACE, EGL_NO_SURFACE, EGL_NO_CONTEXT);
        eglDestroyContext(m_display, m_context);
    }
    void Show() override { glFlush(); } // or the driver would collect frame after frame

private:
    void Bind() override
    {
        eglBindAPI(EGL_OPENGL_ES_API);
        eglMakeCurrent(m_display, EGL_NO_SURFACE, EGL_NO_SURFACE, m_context);
    }
    EGLDisplay m_display = EGL_NO_DISPLAY;
    EGLContext m_context = EGL_NO_CONTEXT;
};

std::shared_ptr<GlContext> GlContext::OpenWindow(const char* title, int width, int height)
{
    return std::make_shared<WindowContext>(title, width, height);
}

std::shared_ptr<GlContext> GlContext::OpenOffScreen() { return std::make_shared<OffScreenContext>(); }

}
