#pragma once
// What all drawing on one graphics card shares: the context, textures, and the order in which quads are put together.
#include "engine/picture/ChangedArea.h"
#include "engine/picture/gl/GpuTexture.h"
#include "engine/picture/Picture.h"

namespace engine {

// A buffer of vertices on the card.
class GpuBuffer {
public:
    explicit GpuBuffer(const std::shared_ptr<GlContext>& context);
    ~GpuBuffer();
    GpuBuffer(const GpuBuffer&) = delete;
    void Bind() const;
    void Send(const void* bytes, size_t size); // to the bound buffer; in place of what it held

    GLuint m_vertices = 0, m_layout = 0;

private:
    std::weak_ptr<GlContext> m_context;
};

void ScissorTo(const PixelRect& part); // nothing else is drawn until another one is given or the test is off

class GlDevice {
public:
    GlDevice(std::shared_ptr<GlContext> context, Picture::Counts& counts) : m_context(std::move(context)), m_counts(counts) {}
    const std::shared_ptr<GlContext>& Context() const { return m_context; }
    Picture::Counts& Counts() { return m_counts; }

    void StartFrame() { ++m_frame; }
    GpuTexture& Prepare(Texture& texture, int halvings); // on the card from here on
    void Use(const Texture& texture) const;              // in this frame, if the card has it
    void ForgetHidden(size_t kept = 0);                  // pictures that the frame hasn't used; the last ones stay, with so many bytes
    void ForgetOld();                                    // at a frame's end: what was seen some screens ago
    void DrawQuads(uint32_t first, uint32_t count);      // of the bound buffer
    void DrawQuads(std::span<const uint32_t> quads);

private:
    void GrowIndices(uint32_t quads);
    std::shared_ptr<GlContext> m_context;
    Picture::Counts& m_counts;
    std::vector<std::shared_ptr<TextureSheet>> m_sheets;
    struct Sent {
        std::weak_ptr<Texture> m_texture;
        uint64_t m_number;
        std::shared_ptr<Texture> OnCard() const;
    };
    std::vector<Sent> m_sent; // and some that are no longer there
    uint64_t m_frame = 1;
    std::vector<uint32_t> m_indices, m_chosenIndices;
    GLuint m_indexBuffer = 0, m_chosenBuffer = 0;
};

}
