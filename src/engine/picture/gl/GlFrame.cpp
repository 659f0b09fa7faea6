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
    glDeleteRenderbuffers(1, &m_colors);
    glDeleteRenderbuffers(1, &m_depths);
}

void GlFrame::Resize(int width, int height, int samples)
{
    if (m_width == width && m_height == height && m_samples == samples) return;
    Free();
    m_width = width, m_height = height, m_samples = samples;
    GLint most = 0;
    glGetIntegerv(GL_MAX_SAMPLES, &most);
    const auto make = [&](GLuint& buffer, GLenum format, GLenum use) {
        glGenRenderbuffers(1, &buffer);
        glBindRenderbuffer(GL_RENDERBUFFER, buffer);
        glRenderbufferStorageMultisample(GL_RENDERBUFFER, std::min(samples, most), format, width, height);
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, use, GL_RENDERBUFFER, buffer);
    };
    glGenFramebuffers(1, &m_frame);
    glBindFramebuffer(GL_FRAMEBUFFER, m_frame);
    make(m_colors, GL_RGBA8, GL_COLOR_ATTACHMENT0);
    make(m_depths, GL_DEPTH24_STENCIL8, GL_DEPTH_STENCIL_ATTACHMENT);
}

void GlFrame::Bind() const
{
    glBindFramebuffer(GL_FRAMEBUFFER, m_frame);
    glViewport(0, 0, m_width, m_height);
}

}
