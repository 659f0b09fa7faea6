#include "engine/picture/gl/GlPicture.h"
#include "engine/device/Machine.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Visible.h"
#include <SDL.h>
#include <thread>

namespace engine {

static std::shared_ptr<GlContext> Current(std::shared_ptr<GlContext> context)
{
    context->MakeCurrent();
    return context;
}

static GraphicsFacts Facts(SDL_Window* window)
{
    const auto text = [](GLenum name) { return std::string(reinterpret_cast<const char*>(glGetString(name))); };
    GraphicsFacts facts{text(GL_RENDERER), text(GL_VENDOR), text(GL_VERSION)};
    glGetIntegerv(GL_MAX_TEXTURE_SIZE, &facts.largestTexture);
    facts.extensions = text(GL_EXTENSIONS);
    if (epoxy_has_gl_extension("GL_NVX_gpu_memory_info")) {
        glGetIntegerv(GL_GPU_MEMORY_INFO_DEDICATED_VIDMEM_NVX, &facts.memory);
        facts.memory /= 1024;
    }
    SDL_DisplayMode mode{};
    if (window && !SDL_GetWindowDisplayMode(window, &mode) && mode.refresh_rate > 0) facts.refreshRate = float(mode.refresh_rate);
    return facts;
}

GlPicture::GlPicture(std::shared_ptr<GlContext> context)
    : m_context(Current(std::move(context))), m_device(m_context, m_counts), m_canvases(m_device), m_world(m_device, m_canvases),
      m_copy(m_device), m_screen(m_context), m_seen(m_context)
{
    Machine::Current().SetGraphics(Facts(Window()));
    SetWatched(Window());
    if (Window()) SDL_GL_GetDrawableSize(Window(), &m_width, &m_height);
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
    m_isStale = true;
    m_context->MakeCurrent();
    m_context->SetVsync(quality.m_vsyncCount);
    m_world.SetLampCount(quality.m_pixelLightCount);
}

void GlPicture::DrawFrame()
{
    if (Window() && World::Current().IsPaused()) return; // nobody sees it
    if (Window()) SDL_GL_GetDrawableSize(Window(), &m_width, &m_height);
    m_counts = {};
    const std::vector<PixelRect> changes = m_isOnlyCaptured ? std::vector<PixelRect>() : DrawChanges();
    for (const PixelRect& part : changes) m_counts.m_changedPixels += part.Size();
    Visible::ReportSeen();
    if (Window())
        Pace(Show(changes));
    else if (!changes.empty())
        m_context->Show();
    if (m_isWatched) Rehearse();
}

// A battle waits behind the loading screen until all has come. Meanwhile it is drawn where nobody sees it: what drivers make when something
// is drawn for the first time takes longer than many frames.
void GlPicture::Rehearse()
{
    constexpr int FIRST = 10, EACH = 6, ENOUGH = 120; // frames; now and then is enough to keep the memory that it needs at hand
    const auto isHidden = [this](const ScreenLayer* layer) {
        return layer->ShowsWorld() && layer->IsOnScreen() && std::ranges::find(m_lastSeen, layer, &SeenLayer::m_layer) == m_lastSeen.end();
    };
    const auto hidden = std::ranges::find_if(m_layers, isHidden);
    if (hidden == m_layers.end()) {
        m_rehearsals = 0;
    } else if (m_rehearsals < ENOUGH && (++m_rehearsals <= FIRST || m_rehearsals % EACH == 0)) {
        (*hidden)->DrawLayer(*this);
        m_isOverdrawn = true;
    }
}

void GlPicture::SeenLayer::AddTo(ChangedArea& changed) const
{
    if (m_quads)
        m_quads->AddTo(changed);
    else
        changed.Add(m_area);
}

std::optional<GlPicture::SeenLayers> GlPicture::See(bool mayWait)
{
    SeenLayers seen;
    bool isComplete = true;
    m_canvases.Missing().StartFrame(m_quality.m_textureLimit);
    OpenArea open(Screen());
    const Scratch<ScreenLayer*> layers = LayersInOrder();
    for (ScreenLayer* layer : layers | std::views::reverse) {
        if (!layer->IsOnScreen()) continue;
        UiBatch* batch = layer->Batch();
        if (batch && mayWait && !m_canvases.BringPictures(*batch, m_quality.m_textureLimit)) {
            isComplete = false;
            continue;
        }
        SeenLayer& one = seen.emplace_back(SeenLayer{layer, batch, {}, {}, false});
        if (batch) {
            one.m_quads = m_canvases.See(*batch, Screen(), m_quality.m_textureLimit);
            one.m_quads->Cover(open);
        } else {
            one.m_area = PixelRect::Touched(layer->DrawnArea(Size())).Common(Screen());
            one.m_isSolid = layer->IsSolid();
            if (one.m_isSolid) open.Cover(one.m_area);
        }
        if (open.IsEmpty()) break;
    }
    if (mayWait) isComplete &= GlyphAtlas::Instance().DrawSome([this] { return m_canvases.Missing().HasTime(); });
    m_isPutOff = mayWait && isComplete && !m_isPutOff && m_canvases.Missing().HasSentMuch();
    return isComplete && !m_isPutOff ? std::optional(std::move(seen)) : std::nullopt;
}

// Layers that stayed are compared; of others everything counts that they showed or show. What something solid hides doesn't.
ChangedArea GlPicture::ChangesTo(const SeenLayers& now) const
{
    static const SeenQuads g_nothing;
    ChangedArea changed(Screen());
    if (m_isStale) changed.Add(Screen());
    auto old = m_lastSeen.begin();
    for (const SeenLayer& one : now) {
        const auto same = std::find_if(old, m_lastSeen.end(), [&](const SeenLayer& last) { return last.m_layer == one.m_layer; });
        const bool hasStayed = same != m_lastSeen.end() && one.m_quads && same->m_quads;
        for (; hasStayed && old != same; ++old) old->AddTo(changed);
        if (!one.m_quads) {
            changed.Add(one.m_area);
            if (one.m_isSolid) changed.Cover(one.m_area);
        } else if (hasStayed && same->m_quads == one.m_quads) {
            one.m_quads->Cover(changed);
        } else {
            one.m_quads->AddChangesSince(hasStayed ? *same->m_quads : g_nothing, changed);
        }
        if (hasStayed) ++old;
    }
    for (; old != m_lastSeen.end(); ++old) old->AddTo(changed);
    for (const SeenLayer& one : now) // what a camera sees is drawn at once
        if (!one.m_quads) changed.Join(one.m_area);
    return changed;
}

std::vector<PixelRect> GlPicture::DrawChanges()
{
    constexpr int LONGEST_WAIT = 60; // frames
    m_context->MakeCurrent();
    m_device.StartFrame();
    m_times = 1;
    for (ScreenLayer* layer : LayersInOrder())
        if (!layer->IsOnScreen()) layer->DrawLayer(*this);
    m_isStale |= m_screen.Width() != m_width || m_screen.Height() != m_height;
    m_screen.Resize(m_width, m_height, 0);
    std::optional<SeenLayers> seen = See(m_isWatched && !m_isStale && m_framesWaited < LONGEST_WAIT);
    m_framesWaited = seen ? 0 : m_framesWaited + 1;
    if (!seen) return {}; // the screen stays as it is until all pictures are there
    m_isStale |= std::exchange(m_isOverdrawn, false);
    const ChangedArea changed = ChangesTo(*seen);
    m_lastSeen = std::move(*seen);
    m_isStale = false;
    for (const PixelRect& part : changed.Parts()) DrawPart(part);
    m_device.ForgetOld();
    return changed.Parts();
}

bool GlPicture::PrepareCanvases()
{
    constexpr auto ENOUGH = std::chrono::milliseconds(4); // of a frame
    if (!m_isWatched) return false;                       // nobody would notice
    m_context->MakeCurrent();
    glDisable(GL_SCISSOR_TEST);
    const auto start = std::chrono::steady_clock::now();
    while (m_canvases.PrepareNext(m_screen))
        if (std::chrono::steady_clock::now() - start > ENOUGH) return true;
    GlFrame some(m_context); // to clear a part of a frame takes shaders too
    some.Resize(3, 3, 0);
    ScissorTo({0, 0, 1, 1});
    some.Bind();
    glClear(GL_STENCIL_BUFFER_BIT);
    some.BindFlat();
    glClear(GL_COLOR_BUFFER_BIT);
    glDisable(GL_SCISSOR_TEST);
    return false;
}

bool GlPicture::PrepareWorld(bool hasStreets)
{
    m_context->MakeCurrent();
    glDisable(GL_SCISSOR_TEST);
    constexpr int SIZE = 3;                              // drivers have other ways for powers of two
    m_seen.Resize(SIZE, SIZE, m_quality.m_antiAliasing); // its pixels are of the kind that cameras draw
    m_seen.Bind();
    if (m_world.PrepareNext(hasStreets)) return true;
    const auto target = Texture::CreateTarget(SIZE, SIZE); // the way into a picture takes a shader too
    const GLuint shown = m_device.Prepare(*target, 0).Frame();
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, shown);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, m_seen.Name());
    glBlitFramebuffer(0, 0, SIZE, SIZE, 0, 0, SIZE, SIZE, GL_COLOR_BUFFER_BIT, GL_NEAREST);
    return false;
}

void GlPicture::ForgetCompiler()
{
    m_context->MakeCurrent();
    glReleaseShaderCompiler();
}

void GlPicture::ForgetHidden()
{
    m_context->MakeCurrent();
    m_device.ForgetHidden();
    m_seen.Free();
    m_images = {};
    m_halfBlurred.reset();
}

void GlPicture::BindScreen()
{
    if (!m_part) return m_screen.Bind();
    m_screen.BindFlat();
    ScissorTo(*m_part);
}

void GlPicture::BindMasksFor(const UiBatch& batch)
{
    if (!m_part || !batch.HasMasks()) return;
    m_screen.Bind();
    glClear(GL_STENCIL_BUFFER_BIT);
}

void GlPicture::DrawPart(const PixelRect& part)
{
    m_part = part;
    const size_t lowest =
        size_t(std::ranges::find_if(m_lastSeen, [&](const SeenLayer& one) { return one.Hides(part); }) - m_lastSeen.begin());
    BindScreen();
    if (lowest == m_lastSeen.size()) {
        glClearColor(0, 0, 0, 1);
        glClear(GL_COLOR_BUFFER_BIT);
    }
    for (size_t i = std::min(lowest + 1, m_lastSeen.size()); i-- > 0;) {
        const SeenLayer& one = m_lastSeen[i];
        if (!one.m_quads) {
            if (one.m_area.Overlaps(part)) one.m_layer->DrawLayer(*this);
            continue;
        }
        BindMasksFor(*one.m_batch);
        m_canvases.DrawPart(*one.m_batch, PixelsToScreen(), m_quality.m_textureLimit, part,
                            uint32_t(std::max<int64_t>(one.m_quads->CoverOf(part), one.m_quads->First())));
        BindScreen();
    }
    glDisable(GL_SCISSOR_TEST);
    m_part.reset();
}

void GlPicture::DrawAll(int times)
{
    m_context->MakeCurrent();
    m_counts = {};
    m_times = times;
    m_isStale = true;
    m_screen.Resize(m_width * times, m_height * times, 0);
    m_screen.Bind();
    glClearColor(0, 0, 0, 1);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT);
    for (ScreenLayer* layer : LayersInOrder()) layer->DrawLayer(*this);
}

// Whether the window waited for the screen, as it does when it shows a whole picture.
bool GlPicture::Show(std::span<const PixelRect> changes)
{
    if (changes.empty() && !m_wholeFrames) return false;
    int64_t pixels = 0;
    for (const PixelRect& part : changes) pixels += part.Size();
    if (!m_wholeFrames && pixels < Screen().Size() / 2 && std::ranges::all_of(changes, [this](auto& part) { return ShowPart(part); }))
        return false;
    CopyToWindow(Screen());
    m_context->Show();
    m_wholeFrames = std::max(m_wholeFrames - 1, 0);
    return true;
}

bool GlPicture::ShowPart(const PixelRect& part)
{
    CopyToWindow(part);
    return m_context->ShowPart(part.m_left, part.m_bottom, part.m_right - part.m_left, part.m_top - part.m_bottom);
}

void GlPicture::CopyToWindow(const PixelRect& part)
{
    glBindFramebuffer(GL_READ_FRAMEBUFFER, m_screen.Name());
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
    const auto [left, bottom, right, top] = part;
    glBlitFramebuffer(left, bottom, right, top, left, bottom, right, top, GL_COLOR_BUFFER_BIT, GL_NEAREST);
}

// Drivers without a real screen don't wait for it, and frames that show nothing new neither: then this keeps them from running away.
void GlPicture::Pace(bool hasWaited)
{
    constexpr float AHEAD_OF_SCREEN = 1.03f; // it may be a little faster than it says
    SDL_DisplayMode mode{};
    SDL_GetWindowDisplayMode(Window(), &mode);
    const float screenRate = float(mode.refresh_rate > 0 ? mode.refresh_rate : 60) / float(std::max(m_quality.m_vsyncCount, 1));
    const float rate =
        m_quality.m_targetFrameRate > 0 ? float(m_quality.m_targetFrameRate) : screenRate * (hasWaited ? AHEAD_OF_SCREEN : 1);
    if (m_quality.m_targetFrameRate <= 0 && m_quality.m_vsyncCount == 0) return;
    const auto now = std::chrono::steady_clock::now();
    if (m_nextFrame > now) std::this_thread::sleep_until(m_nextFrame);
    m_nextFrame = std::max(m_nextFrame, now) + std::chrono::nanoseconds(int64_t(1e9f / rate));
}

Pixels GlPicture::Capture(int times)
{
    const Counts counts = m_counts;
    if (times == 1) {
        m_isStale = true;
        DrawChanges();
        m_isStale = true; // nobody has seen what came with them
    } else {
        DrawAll(times);
    }
    const Pixels pixels = ReadScreen();
    m_counts = counts;
    if (times > 1) { // no frame needs so much again
        m_screen.Free();
        m_seen.Free();
    }
    return pixels;
}

Pixels GlPicture::LastFrame()
{
    m_context->MakeCurrent();
    return ReadScreen();
}

Pixels GlPicture::ReadScreen()
{
    Pixels pixels(m_screen.Width(), m_screen.Height());
    glBindFramebuffer(GL_FRAMEBUFFER, m_screen.Name());
    glReadPixels(0, 0, pixels.m_width, pixels.m_height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.m_colors.data());
    return pixels;
}

void GlPicture::Draw(Camera& camera)
{
    const Rect rect = camera.PixelRect();
    const float scale = (camera.Target() ? 1 : float(m_times)) * std::clamp(m_quality.m_resolutionScale, 0.1f, 1.0f);
    const int width = int(rect.width * scale + 0.5f), height = int(rect.height * scale + 0.5f);
    if (width < 1 || height < 1) return;
    glDisable(GL_SCISSOR_TEST);
    if (Texture* target = camera.Target().get(); m_isWatched && target && !GpuTexture::Of(*target)) {
        BindImage(*target); // to make room for it is enough for one frame
        glClearColor(0, 0, 0, 0);
        glClear(GL_COLOR_BUFFER_BIT);
        m_seen.Resize(width, height, m_quality.m_antiAliasing);
        m_seen.Bind();
        return;
    }
    CameraView view(camera);
    view.Collect();
    m_world.DrawBelow(view, m_quality, width, height);
    const bool isDirect =
        camera.IsOnScreen() && camera.IsSolid() && !m_quality.m_antiAliasing && width == m_screen.Width() && height == m_screen.Height();
    if (isDirect) {
        m_screen.Bind();
    } else {
        m_seen.Resize(width, height, m_quality.m_antiAliasing);
        m_seen.Bind();
    }
    const bool isSolid = camera.Clear() != eCameraClear::Depth;
    Color background = isSolid ? camera.Background() : Color::Clear();
    if (isSolid && !camera.Target()) background.a = 1; // what goes into a texture may be see-through
    glClearColor(background.r * background.a, background.g * background.a, background.b * background.a, background.a);
    const PixelRect whole{0, 0, width, height}, shown = isDirect ? m_part.value_or(whole) : whole;
    glClear(GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT | (isDirect ? 0 : GL_COLOR_BUFFER_BIT)); // all: that takes less than a part
    ScissorTo(shown);
    if (isDirect && camera.Clear() != eCameraClear::Sky) glClear(GL_COLOR_BUFFER_BIT);
    ScissorTo(shown.Common({0, int(float(height) * camera.HiddenBelow()), width, height}));
    m_world.Draw(view, m_quality);
    glDisable(GL_SCISSOR_TEST);
    if (!isDirect) Finish(camera);
    BindScreen();
}

// The samples of each pixel become one, and the image goes through the effects to where it is shown.
void GlPicture::Finish(Camera& camera)
{
    const Scratch<ImageEffect*> effects = camera.Effects();
    const int width = m_seen.Width(), height = m_seen.Height();
    const std::shared_ptr<Texture>& target = camera.Target();
    const bool isWhole = target ? width == target->Width() && height == target->Height()
                                : width == m_screen.Width() && height == m_screen.Height() && camera.Clear() != eCameraClear::Depth;
    const bool isSameOrder = target || !m_seen.HasSamples() || !m_context->HasFastRectangles(); // of colours: samples can't change it
    if (effects.empty() && isWhole && isSameOrder) {
        if (!target) BindScreen();
        const GLuint shown = target ? m_device.Prepare(*target, 0).Frame() : m_screen.Name();
        glBindFramebuffer(GL_DRAW_FRAMEBUFFER, shown);
        glBindFramebuffer(GL_READ_FRAMEBUFFER, m_seen.Name());
        glBlitFramebuffer(0, 0, width, height, 0, 0, width, height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
        return;
    }
    for (size_t i = 0; i < std::min<size_t>(effects.size() + 1, m_images.size()); ++i)
        if (!m_images[i] || m_images[i]->Width() != width || m_images[i]->Height() != height)
            m_images[i] = Texture::CreateTarget(width, height);
    BindImage(*m_images[0]);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, m_seen.Name());
    glBlitFramebuffer(0, 0, width, height, 0, 0, width, height, GL_COLOR_BUFFER_BIT, GL_NEAREST);

    const Rect rect = camera.PixelRect();
    m_onScreen = {rect.x * float(m_times), rect.y * float(m_times), rect.width * float(m_times), rect.height * float(m_times)};
    Texture* last = m_images[0].get();
    for (size_t i = 0; i < effects.size(); ++i) {
        Texture* next = i + 1 < effects.size() ? m_images[1 + i % 2].get() : camera.Target().get();
        effects[i]->OnRenderImage(*this, *last, next);
        last = next;
    }
    if (effects.empty()) Copy(*last, camera.Target().get(), nullptr);
}

void GlPicture::BindImage(Texture& image)
{
    glBindFramebuffer(GL_FRAMEBUFFER, m_device.Prepare(image, 0).Frame());
    glDisable(GL_SCISSOR_TEST);
    glViewport(0, 0, image.Width(), image.Height());
}

void GlPicture::Copy(Texture& from, Texture* to, const Material* material)
{
    const float blur = material ? material->GetFloat("_Blur") * float(m_times) : 0;
    Texture* source = &from;
    glDisable(GL_BLEND);
    if (blur > 0) { // first across, then up
        if (!m_halfBlurred || m_halfBlurred->Size() != from.Size()) m_halfBlurred = Texture::CreateTarget(from.Width(), from.Height());
        BindImage(*m_halfBlurred);
        m_copy.Draw(m_device.Prepare(from, 0).Name(), nullptr, {blur / float(from.Width()), 0});
        source = m_halfBlurred.get();
    }
    if (to) {
        BindImage(*to);
    } else {
        BindScreen();
        glViewport(int(m_onScreen.x), int(m_onScreen.y), int(m_onScreen.width), int(m_onScreen.height));
        glEnable(GL_BLEND);
        glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    }
    m_copy.Draw(m_device.Prepare(*source, 0).Name(), material, {0, blur > 0 ? blur / float(from.Height()) : 0});
}

void GlPicture::Prepare(Texture& texture) { m_canvases.Missing().Begin(texture.shared_from_this()); }

void GlPicture::Draw(UiBatch& batch, const Matrix4& toScreen)
{
    BindMasksFor(batch);
    m_canvases.Draw(batch, toScreen, m_quality.m_textureLimit);
    BindScreen();
}

}
