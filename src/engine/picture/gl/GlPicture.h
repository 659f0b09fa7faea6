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
    void ShowAgain() override { m_wholeFrames = 2; } // some drivers learn the window's new size by the first
    Pixels Capture(int times) override;
    Pixels LastFrame() override;
    void Draw(UiBatch& batch, const Matrix4& toScreen) override;
    void Draw(Camera& camera) override;
    void Copy(Texture& from, Texture* to, const Material* material) override;
    void Prepare(Texture& texture) override;
    bool PrepareCanvases() override;
    bool PrepareWorld(bool hasStreets) override;
    void ForgetCompiler() override;
    void ForgetHidden() override;
    using Picture::Draw;
    void SetQuality(const Quality& quality) override;

private:
    // A layer of which something is seen: quads, or an area that looks different in every frame.
    struct SeenLayer {
        ScreenLayer* m_layer;
        UiBatch* m_batch;
        std::shared_ptr<const SeenQuads> m_quads;
        PixelRect m_area;
        bool m_isSolid;
        bool Hides(const PixelRect& part) const { return m_quads ? m_quads->CoverOf(part) >= 0 : m_isSolid && m_area.Contains(part); }
        void AddTo(ChangedArea& changed) const;
    };
    using SeenLayers = std::vector<SeenLayer>;   // the topmost first
    std::optional<SeenLayers> See(bool mayWait); // none while pictures are missing, if it may wait for them
    ChangedArea ChangesTo(const SeenLayers& now) const;
    std::vector<PixelRect> DrawChanges();
    void DrawPart(const PixelRect& part);
    void Rehearse();
    void DrawAll(int times);
    void BindScreen();                       // the part of it at which the picture is; depths and masks only when all of it is drawn
    void BindMasksFor(const UiBatch& batch); // if it has some; until the screen is bound again
    PixelRect Screen() const { return {0, 0, m_width, m_height}; }
    Pixels ReadScreen();
    void Finish(Camera& camera);
    void BindImage(Texture& image);
    bool Show(std::span<const PixelRect> changes);
    bool ShowPart(const PixelRect& part);
    void CopyToWindow(const PixelRect& part);
    void Pace(bool hasWaited);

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
    SeenLayers m_lastSeen;
    std::optional<PixelRect> m_part;
    int m_framesWaited = 0;  // for pictures
    bool m_isPutOff = false; // painting, to the next frame: sending pictures took long enough
    int m_rehearsals = 0;
    bool m_isOverdrawn = false; // by the last one, so that all must be drawn anew
    bool m_isStale = true;
    int m_wholeFrames = 1; // to show at least, whatever has changed
    std::chrono::steady_clock::time_point m_nextFrame;
};

}
