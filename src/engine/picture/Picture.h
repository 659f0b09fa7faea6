#pragma once
// The screen of a world: a window, a picture off screen, or none at all. Without one it keeps its size and draws nothing.
#include "engine/core/Scratch.h"
#include "engine/core/World.h"
#include "engine/picture/Quality.h"
#include "engine/picture/UiBatch.h"

struct SDL_Window;

namespace engine {

class Camera;
class Picture;

// A camera or a canvas: what puts its own layer on the screen, the lower order first.
class ScreenLayer {
public:
    virtual float DrawOrder() const = 0;
    virtual void DrawLayer(Picture& picture) = 0;
    // Everything that it draws, in pixels from the bottom left: then only what has changed there is drawn anew. None: it looks different in
    // every frame.
    virtual UiBatch* Batch() { return nullptr; }
    virtual bool IsOnScreen() const { return true; } // else it draws into a texture
    virtual Rect DrawnArea(Vector2 screen) const { return {0, 0, screen.x, screen.y}; }
    virtual bool IsSolid() const { return false; }    // nothing shines through that area
    virtual bool ShowsWorld() const { return false; } // lit faces, for which much is prepared

protected:
    ~ScreenLayer() = default;
};

class Picture {
public:
    struct Counts {
        int m_calls = 0, m_quads = 0, m_triangles = 0;
        size_t m_sentBytes = 0;      // to the card, in the last frame
        int64_t m_changedPixels = 0; // of the screen, likewise
    };

    static Picture& Instance(); // made by the world's options when it is first used
    virtual ~Picture() = default;

    int Width() const { return m_width; }
    int Height() const { return m_height; }
    Vector2 Size() const { return {float(m_width), float(m_height)}; }
    virtual void SetSize(int width, int height) { m_width = width, m_height = height; }
    virtual float Density() const { return 96; } // pixels per inch
    virtual SDL_Window* Window() const { return nullptr; }
    virtual bool IsReal() const { return false; } // whether anything is drawn

    // Drawn in every frame while added, in order; of equal ones the one added first.
    void Add(ScreenLayer& layer);
    void Remove(ScreenLayer& layer);

    // One frame: what has changed on the screen is drawn anew, from the topmost layer that hides all others; then the window shows it.
    virtual void DrawFrame() {}
    virtual void ShowAgain() {} // the window was covered, or has another size
    // Somebody watches, as in a window: rather than that a frame takes long, the screen stays as it is until all new pictures are there.
    void SetWatched(bool isWatched) { m_isWatched = isWatched; }
    void DrawOnlyWhenCaptured() { m_isOnlyCaptured = true; } // the frames in between cost nothing
    // The screen as it is now, drawn anew and that many times as large. Not while a frame is drawn.
    virtual Pixels Capture(int times = 1) { return Pixels(m_width * times, m_height * times); }
    virtual Pixels LastFrame() { return Pixels(m_width, m_height); } // as it was shown

    // For layers, while a frame is drawn. The matrix takes canvas units to the screen, which reaches from -1 to 1.
    virtual void Draw(UiBatch& batch, const Matrix4& toScreen) { (void)batch, (void)toScreen; }
    void Draw(UiBatch& batch); // canvas units are pixels from the bottom left
    virtual void Draw(Camera& camera) { (void)camera; }
    // One image into another, or onto the screen when there is none: as it is, or through a material.
    virtual void Copy(Texture& from, Texture* to, const Material* material) { (void)from, (void)to, (void)material; }

    virtual void Prepare(Texture& texture) { (void)texture; } // now, so that nothing waits for it when it is first seen

    virtual bool PrepareCanvases() { return false; } // makes some of the shaders that they need; false once all are there
    // Makes one of those that cameras need; false once all are there. Those for streets take longest, and only battles need them.
    virtual bool PrepareWorld(bool hasStreets) { return (void)hasStreets, false; }

    virtual void ForgetCompiler() {} // the driver's, which makes shaders: it comes again when one is needed
    virtual void ForgetHidden() {}   // pictures that aren't on the screen leave the card until they are seen again

    const Quality& GetQuality() const { return m_quality; }
    virtual void SetQuality(const Quality& quality) { m_quality = quality; }
    const Counts& GetCounts() const { return m_counts; } // of the last frame

protected:
    Scratch<ScreenLayer*> LayersInOrder() const;
    Matrix4 PixelsToScreen() const;

    int m_width = 0, m_height = 0;
    Quality m_quality;
    Counts m_counts;
    std::vector<ScreenLayer*> m_layers;
    bool m_isOnlyCaptured = false, m_isWatched = false;
};

}
