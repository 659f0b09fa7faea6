#include "engine/picture/gl/GpuTexture.h"
#include <atomic>

namespace engine {

// Colours are multiplied by their alpha on the card: so edges are filtered without fringes. Whether all are solid.
static bool Multiply(Pixels& pixels, const ColorOrder& order)
{
    const bool isSwapped = order.m_sent == GL_BGRA_EXT;
    constexpr uint32_t ODD = 0xFF00FF; // red and blue go side by side through the same steps
    uint32_t all = ~0u;
    for (Color32& c : pixels.m_colors) {
        const auto color = std::bit_cast<uint32_t>(c), alpha = color >> 24;
        const uint32_t ends = (color & ODD) * alpha + 0x7F007F, middle = (color >> 8 & 0xFF) * alpha + 0x7F;
        const uint32_t redAndBlue = (ends + 0x10001 + (ends >> 8 & ODD)) >> 8 & ODD; // the same as divided by 255
        const uint32_t green = (middle + 1 + (middle >> 8)) & 0xFF00;
        c = std::bit_cast<Color32>(alpha << 24 | green | (isSwapped ? redAndBlue >> 16 | redAndBlue << 16 : redAndBlue));
        all &= color;
    }
    return all >> 24 == 255;
}

// Those of a drawing aren't kept: they can be drawn again.
Pixels GpuTexture::TakePixels(const Texture& texture)
{
    const Pixels& pixels = texture.GetPixels();
    return texture.m_svg ? std::exchange(texture.m_pixels, {}) : pixels;
}

uint64_t GpuTexture::NextNumber()
{
    static std::atomic<uint64_t> g_last;
    return ++g_last;
}

TextureSheet::TextureSheet(const std::shared_ptr<GlContext>& context) : m_context(context)
{
    glGenTextures(1, &m_name);
    glBindTexture(GL_TEXTURE_2D, m_name);
    const ColorOrder order(*context);
    glTexImage2D(GL_TEXTURE_2D, 0, order.m_kept, WIDTH, HEIGHT, 0, order.m_sent, GL_UNSIGNED_BYTE, nullptr);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
}

TextureSheet::~TextureSheet()
{
    if (!GlContext::MakeCurrent(m_context)) return;
    glDeleteTextures(1, &m_name);
}

// In the lowest row that is high enough, unless much of that would be lost and there is room for another one.
bool TextureSheet::Place(int width, int height, int& x, int& y)
{
    const int across = width + 2 * MARGIN, up = height + 2 * MARGIN;
    const int end = m_rows.empty() ? 0 : m_rows.back().m_y + m_rows.back().m_height;
    Row* best = nullptr;
    for (Row& row : m_rows)
        if (row.m_height >= up && row.m_end + across <= WIDTH && (!best || row.m_height < best->m_height)) best = &row;
    if (end + up <= HEIGHT && (!best || best->m_height > up * 5 / 4)) best = &m_rows.emplace_back(Row{end, up});
    if (!best) return false;
    x = best->m_end + MARGIN, y = best->m_y + MARGIN;
    best->m_end += across;
    ++best->m_living;
    return true;
}

void TextureSheet::Leave(int y)
{
    Row& row = *std::ranges::find(m_rows, y - MARGIN, &Row::m_y);
    if (--row.m_living == 0) row.m_end = 0;
    while (!m_rows.empty() && m_rows.back().m_living == 0) m_rows.pop_back();
}

static GLint GlWrap(eWrap wrap)
{
    return wrap == eWrap::Repeat ? GL_REPEAT : wrap == eWrap::Mirror ? GL_MIRRORED_REPEAT : GL_CLAMP_TO_EDGE;
}

GpuTexture::GpuTexture(const std::shared_ptr<GlContext>& context, const Texture& texture, int halvings) : m_context(context)
{
    glGenTextures(1, &m_name);
    glBindTexture(GL_TEXTURE_2D, m_name);
    const bool hasSmaller = texture.Filter() == eFilter::Trilinear && !texture.IsTarget();
    if (texture.IsTarget()) {
        glTexStorage2D(GL_TEXTURE_2D, 1, GL_RGBA8, texture.Width(), texture.Height());
    } else {
        Pixels pixels = TakePixels(texture);
        for (; halvings > 0; --halvings) pixels = pixels.Half();
        const ColorOrder order(*context);
        m_isSolid = Multiply(pixels, order);
        glTexImage2D(GL_TEXTURE_2D, 0, order.m_kept, pixels.m_width, pixels.m_height, 0, order.m_sent, GL_UNSIGNED_BYTE,
                     pixels.m_colors.data());
    }
    if (hasSmaller) glGenerateMipmap(GL_TEXTURE_2D);
    const GLint near = texture.Filter() == eFilter::Point ? GL_NEAREST : GL_LINEAR;
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, near);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, hasSmaller ? GL_LINEAR_MIPMAP_LINEAR : near);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GlWrap(texture.Wrap()));
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GlWrap(texture.Wrap()));
}

// With a margin that repeats the picture's edge, so that filtering never meets a neighbour.
GpuTexture::GpuTexture(std::shared_ptr<TextureSheet> sheet, int x, int y, const Texture& texture)
    : m_context(sheet->m_context), m_sheet(std::move(sheet)), m_row(y)
{
    constexpr int MARGIN = TextureSheet::MARGIN;
    constexpr float WIDTH = TextureSheet::WIDTH, HEIGHT = TextureSheet::HEIGHT;
    const Pixels pixels = TakePixels(texture);
    Pixels wide(pixels.m_width + 2 * MARGIN, pixels.m_height + 2 * MARGIN);
    for (int row = 0; row < wide.m_height; ++row)
        for (int column = 0; column < wide.m_width; ++column)
            wide.At(column, row) =
                pixels.At(std::clamp(column - MARGIN, 0, pixels.m_width - 1), std::clamp(row - MARGIN, 0, pixels.m_height - 1));
    const ColorOrder order(*m_context.lock());
    m_isSolid = Multiply(wide, order);
    glBindTexture(GL_TEXTURE_2D, m_sheet->m_name);
    glTexSubImage2D(GL_TEXTURE_2D, 0, x - MARGIN, y - MARGIN, wide.m_width, wide.m_height, order.m_sent, GL_UNSIGNED_BYTE,
                    wide.m_colors.data());
    m_place = {float(x) / WIDTH, float(y) / HEIGHT, float(pixels.m_width) / WIDTH, float(pixels.m_height) / HEIGHT};
}

GpuTexture::~GpuTexture()
{
    if (m_sheet) m_sheet->Leave(m_row);
    if (!m_name || !GlContext::MakeCurrent(m_context)) return;
    glDeleteFramebuffers(1, &m_frame);
    glDeleteTextures(1, &m_name);
}

GLuint GpuTexture::Frame()
{
    if (m_frame) return m_frame;
    glGenFramebuffers(1, &m_frame);
    glBindFramebuffer(GL_FRAMEBUFFER, m_frame);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, m_name, 0);
    return m_frame;
}

void GpuTexture::Give(Texture& texture, std::shared_ptr<GpuTexture> gpu) { texture.m_gpu = std::move(gpu); }

bool GpuTexture::MayShare(const Texture& texture)
{
    return texture.Width() <= Texture::LARGEST_SHARED && texture.Height() <= Texture::LARGEST_SHARED && !texture.IsTarget() &&
           texture.Wrap() == eWrap::Clamp && texture.Filter() == eFilter::Bilinear;
}

Pixels GpuTexture::ReadBack(const Texture& texture)
{
    Pixels pixels(texture.Width(), texture.Height());
    GpuTexture* gpu = Of(texture).get();
    if (!gpu || !GlContext::MakeCurrent(gpu->m_context)) return pixels;
    glBindFramebuffer(GL_FRAMEBUFFER, gpu->Frame());
    glReadPixels(0, 0, texture.Width(), texture.Height(), GL_RGBA, GL_UNSIGNED_BYTE, pixels.m_colors.data());
    for (Color32& c : pixels.m_colors) {
        if (c.a == 0 || c.a == 255) continue;
        const auto whole = [&](uint8_t channel) { return uint8_t(std::min(channel * 255 / c.a, 255)); };
        c = {whole(c.r), whole(c.g), whole(c.b), c.a};
    }
    return pixels;
}

}
