#pragma once
// An image that is drawn into, with its depths and masks, and several samples for each pixel if wanted.
#include "engine/picture/gl/GlDevice.h"

namespace engine {

class GlFrame {
public:
    explicit GlFrame(const std::shared_ptr<GlContext>& context) : m_context(context) {}
    ~GlFrame();
    GlFrame(const GlFrame&) = delete;
    void Resize(int width, int height, int samples); // keeps what it held before when there is room: cameras take turns
    void Free();
    void Bind();           // all of it is drawn into; depths and masks are there from the first time on
    void BindFlat() const; // likewise, but without depths and masks: of a frame with single samples
    bool HasSamples() const { return m_samples > 0; }
    int Width() const { return m_width; }
    int Height() const { return m_height; }
    GLuint Name() const { return m_samples > 0 ? m_frame : m_flat; } // of the colours

private:
    void Add(GLuint& buffer, GLenum format, GLenum use) const;
    void AddDepths();
    std::weak_ptr<GlContext> m_context;
    int m_width = 0, m_height = 0, m_samples = 0;
    int m_roomWidth = 0, m_roomHeight = 0;
    GLuint m_frame = 0, m_flat = 0, m_colors = 0, m_samplesOfColors = 0, m_depths = 0;
};

}
