#pragma once
// A texture's pixels on the graphics card. Small pictures share large sheets, so that the widgets of a screen are drawn together.
#include "engine/picture/gl/GlContext.h"
#include "engine/picture/Texture.h"
#include <epoxy/gl.h>

namespace engine {

// In which order colours are kept there, and sent
struct ColorOrder {
    explicit ColorOrder(const GlContext& context)
        : m_kept(context.HasFastRectangles() ? GL_BGRA_EXT : GL_RGBA8), m_sent(context.HasFastRectangles() ? GL_BGRA_EXT : GL_RGBA)
    {
    }
    GLint m_kept;
    GLenum m_sent;
};

// A sheet on which small pictures have their places; empty once none of them lives.
class TextureSheet {
public:
    static constexpr int WIDTH = 1020, HEIGHT = 510; // no powers of two: for these drivers make other shaders than for most pictures
    static constexpr int MARGIN = 2;
    explicit TextureSheet(const std::shared_ptr<GlContext>& context);
    ~TextureSheet();
    bool Place(int width, int height, int& x, int& y); // false when it is full
    void Leave(int y);
    bool IsEmpty() const { return m_rows.empty(); }

    const std::weak_ptr<GlContext> m_context; // its names end with it
    GLuint m_name = 0;

private:
    struct Row {
        int m_y, m_height, m_end = 0, m_living = 0;
    };
    std::vector<Row> m_rows; // one above the other; some may be empty again
};

class GpuTexture {
public:
    // With a name of its own, and half the size so many times.
    GpuTexture(const std::shared_ptr<GlContext>& context, const Texture& texture, int halvings);
    GpuTexture(std::shared_ptr<TextureSheet> sheet, int x, int y, const Texture& texture);
    ~GpuTexture();
    GpuTexture(const GpuTexture&) = delete;

    GLuint Name() const { return m_sheet ? m_sheet->m_name : m_name; }
    const Rect& Place() const { return m_place; } // the picture's part, from 0 to 1
    uint64_t Number() const { return m_number; }  // no other has had it
    bool IsSolid() const { return m_isSolid; }    // nothing shines through
    uint64_t LastUse() const { return m_lastUse; }
    void SetLastUse(uint64_t frame) { m_lastUse = frame; }
    GLuint Frame(); // for drawing into it
    static const std::shared_ptr<GpuTexture>& Of(const Texture& texture) { return texture.m_gpu; }
    static void Give(Texture& texture, std::shared_ptr<GpuTexture> gpu);
    static bool MayShare(const Texture& texture);
    static Pixels ReadBack(const Texture& texture);

private:
    static Pixels TakePixels(const Texture& texture);
    std::weak_ptr<GlContext> m_context;
    std::shared_ptr<TextureSheet> m_sheet;
    int m_row = 0; // on that sheet: its y
    static uint64_t NextNumber();
    const uint64_t m_number = NextNumber();
    uint64_t m_lastUse = 0;
    bool m_isSolid = false;
    GLuint m_name = 0, m_frame = 0;
    Rect m_place{0, 0, 1, 1};
};

}
