#include "engine/picture/gl/GlDevice.h"

namespace engine {

GpuBuffer::GpuBuffer(const std::shared_ptr<GlContext>& context) : m_context(context)
{
    glGenBuffers(1, &m_vertices);
    glGenVertexArrays(1, &m_layout);
}

GpuBuffer::~GpuBuffer()
{
    if (!GlContext::MakeCurrent(m_context)) return;
    glDeleteVertexArrays(1, &m_layout);
    glDeleteBuffers(1, &m_vertices);
}

void GpuBuffer::Bind() const
{
    glBindVertexArray(m_layout);
    glBindBuffer(GL_ARRAY_BUFFER, m_vertices);
}

void GpuBuffer::Send(const void* bytes, size_t size) { glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(size), bytes, GL_DYNAMIC_DRAW); }

void ScissorTo(const PixelRect& part)
{
    glEnable(GL_SCISSOR_TEST);
    glScissor(part.m_left, part.m_bottom, std::max(part.m_right - part.m_left, 0), std::max(part.m_top - part.m_bottom, 0));
}

GpuTexture& GlDevice::Prepare(Texture& texture, int halvings)
{
    if (GpuTexture* held = GpuTexture::Of(texture).get()) {
        held->SetLastUse(m_frame);
        return *held;
    }
    std::shared_ptr<GpuTexture> gpu;
    if (GpuTexture::MayShare(texture)) {
        int x = 0, y = 0;
        auto sheet = std::ranges::find_if(m_sheets, [&](auto& one) { return one->Place(texture.Width(), texture.Height(), x, y); });
        if (sheet == m_sheets.end()) {
            sheet = m_sheets.insert(sheet, std::make_shared<TextureSheet>(m_context));
            (*sheet)->Place(texture.Width(), texture.Height(), x, y);
        }
        gpu = std::make_shared<GpuTexture>(*sheet, x, y, texture);
    } else {
        gpu = std::make_shared<GpuTexture>(m_context, texture, halvings);
    }
    m_counts.m_sentBytes += texture.Bytes();
    gpu->SetLastUse(m_frame);
    if (m_sent.size() == m_sent.capacity()) std::erase_if(m_sent, [](const Sent& one) { return !one.OnCard(); });
    if (!texture.IsTarget()) m_sent.push_back({texture.weak_from_this(), gpu->Number()});
    GpuTexture::Give(texture, std::move(gpu));
    return *GpuTexture::Of(texture);
}

void GlDevice::Use(const Texture& texture) const
{
    if (GpuTexture* held = GpuTexture::Of(texture).get()) held->SetLastUse(m_frame);
}

std::shared_ptr<Texture> GlDevice::Sent::OnCard() const
{
    std::shared_ptr<Texture> texture = m_texture.lock();
    const GpuTexture* held = texture ? GpuTexture::Of(*texture).get() : nullptr;
    return held && held->Number() == m_number ? texture : nullptr;
}

void GlDevice::ForgetHidden(size_t kept)
{
    std::vector<std::shared_ptr<Texture>> hidden;
    size_t bytes = 0;
    for (const Sent& one : m_sent) {
        std::shared_ptr<Texture> texture = one.OnCard();
        if (!texture || GpuTexture::Of(*texture)->LastUse() == m_frame) continue;
        bytes += texture->Bytes();
        hidden.push_back(std::move(texture));
    }
    if (bytes <= kept) return;
    std::ranges::sort(hidden, {}, [](const auto& texture) { return GpuTexture::Of(*texture)->LastUse(); });
    for (const std::shared_ptr<Texture>& texture : hidden) {
        if (bytes <= kept) break;
        bytes -= texture->Bytes();
        GpuTexture::Give(*texture, nullptr);
    }
    std::erase_if(m_sheets, [](const auto& sheet) { return sheet->IsEmpty(); });
}

void GlDevice::ForgetOld()
{
    constexpr int FRAMES = 128;        // between two looks
    constexpr size_t KEPT = 8'000'000; // about four screens
    if (m_frame % FRAMES == 0) ForgetHidden(KEPT);
}

static void AddIndices(uint32_t quad, std::vector<uint32_t>& indices)
{
    for (const uint32_t corner : {0, 1, 2, 0, 2, 3}) indices.push_back(quad * 4 + corner);
}

static void SendIndices(GLuint& buffer, const std::vector<uint32_t>& indices, GLenum use)
{
    if (!buffer) glGenBuffers(1, &buffer);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, buffer);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(indices.size() * sizeof(uint32_t)), indices.data(), use);
}

void GlDevice::GrowIndices(uint32_t quads)
{
    for (auto quad = uint32_t(m_indices.size() / 6); quad < quads; ++quad) AddIndices(quad, m_indices);
    SendIndices(m_indexBuffer, m_indices, GL_STATIC_DRAW);
}

void GlDevice::DrawQuads(std::span<const uint32_t> quads)
{
    m_chosenIndices.clear();
    for (const uint32_t quad : quads) AddIndices(quad, m_chosenIndices);
    SendIndices(m_chosenBuffer, m_chosenIndices, GL_STREAM_DRAW);
    glDrawElements(GL_TRIANGLES, GLsizei(m_chosenIndices.size()), GL_UNSIGNED_INT, nullptr);
    ++m_counts.m_calls;
    m_counts.m_quads += int(quads.size());
}

void GlDevice::DrawQuads(uint32_t first, uint32_t count)
{
    constexpr uint32_t FEW = 24; // more are cut into pieces by the driver, in the middle of a rectangle
    if (m_indices.size() < size_t(first + count) * 6) GrowIndices(std::max<uint32_t>((first + count) * 2, 1024));
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, m_indexBuffer);
    const uint32_t most = m_context->HasFastRectangles() ? FEW : count;
    for (uint32_t quad = first; quad < first + count; quad += most) {
        const size_t start = size_t(quad) * 6 * sizeof(uint32_t);
        glDrawElements(GL_TRIANGLES, GLsizei(std::min(most, first + count - quad) * 6), GL_UNSIGNED_INT,
                       reinterpret_cast<const void*>(start));
    }
    ++m_counts.m_calls;
    m_counts.m_quads += int(count);
}

}
