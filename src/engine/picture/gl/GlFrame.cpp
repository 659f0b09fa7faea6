#include "engine/picture/gl/GlFrame.h"

namespace engine {

GlFrame::~GlFrame()
{
    if (!GlContext::MakeCurrent(m_context)) return;
    Free();
}

void GlFrame::Free()
{
    glDeleteFramebuffers(1, &m_frame);
    glDeleteFramebuffers(1, &m_flat);
    glDeleteTextures(1, &m_colors);
    glDeleteRenderbuffers(1, &m_samplesOfColors);
    glDeleteRenderbuffers(1, &m_depths);
    m_frame = m_flat = m_colors = m_samplesOfColors = m_depths = 0;
    m_roomWidth = m_roomHeight = 0;
}

void GlFrame::Resize(int width, int height, int samples)
{
    m_width = width, m_height = height;
    if (width <= m_roomWidth && height <= m_roomHeight && samples == m_samples) return;
    const int roomWidth = std::max(width, m_roomWidth), roomHeight = std::max(height, m_roomHeight);
    Free();
    m_roomWidth = roomWidth, m_roomHeight = roomHeight, m_samples = samples;
    if (samples > 0) return AddDepths();
    const ColorOrder order(*m_context.lock());
    glGenTextures(1, &m_colors);
    glBindTexture(GL_TEXTURE_2D, m_colors);
    glTexImage2D(GL_TEXTURE_2D, 0, order.m_kept, roomWidth, roomHeight, 0, order.m_sent, GL_UNSIGNED_BYTE, nullptr);
    glGenFramebuffers(1, &m_flat);
    glBindFramebuffer(GL_FRAMEBUFFER, m_flat);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, m_colors, 0);
}

void GlFrame::Add(GLuint& buffer, GLenum format, GLenum use) const
{
    GLint most = 0;
    glGetIntegerv(GL_MAX_SAMPLES, &most);
    glGenRenderbuffers(1, &buffer);
    glBindRenderbuffer(GL_RENDERBUFFER, buffer);
    glRenderbufferStorageMultisample(GL_RENDERBUFFER, std::min(m_samples, most), format, m_roomWidth, m_roomHeight);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, use, GL_RENDERBUFFER, buffer);
}

void GlFrame::AddDepths()
{
    glGenFramebuffers(1, &m_frame);
    glBindFramebuffer(GL_FRAMEBUFFER, m_frame);
    Add(m_depths, GL_DEPTH24_STENCIL8, GL_DEPTH_STENCIL_ATTACHMENT);
    if (m_samples > 0)
        Add(m_samplesOfColors, GL_RGBA8, GL_COLOR_ATTACHMENT0);
    else
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, m_colors, 0);
}

void GlFrame::Bind()
{
    if (!m_frame) AddDepths();
    glBindFramebuffer(GL_FRAMEBUFFER, m_frame);
    glViewport(0, 0, m_width, m_height);
}

void GlFrame::BindFlat() const
{
    glBindFramebuffer(GL_FRAMEBUFFER, m_flat);
    glViewport(0, 0, m_width, m_height);
}

}
