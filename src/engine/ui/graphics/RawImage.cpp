/*
 * Draws one quad with the part of a texture that the uv rectangle names, or a plain box in its
 * colour without a texture.
 */
#include "engine/ui/graphics/RawImage.h"
#include "engine/core/Describe.h"
#include "engine/picture/UiShapes.h"

namespace engine {

void RawImage::SetTexture(std::shared_ptr<Texture> texture)
{
    if (texture == m_texture) return;
    m_texture = std::move(texture);
    MarkChanged();
}

void RawImage::SetUvRect(Rect uv)
{
    if (std::exchange(m_uv, uv) != uv) MarkChanged();
}

void RawImage::SetNativeSize()
{
    // A texture of 512 by 256 with a uv rectangle of 0.5 by 1 gives 256 by 256 units.
    if (m_texture) GetRect().SetSize(m_texture->Size() * m_uv.Size());
}

void RawImage::Populate(UiMesh& mesh)
{
    const Rect& area = GetRect().LocalRect();
    mesh.m_texture = nullptr;
    if (!m_texture) return AddBox(mesh.m_vertices, {area, 0, 0, m_color, m_color});
    // Only the extent counts for the size, so the sign is dropped here, while AddPicture gets the
    // rectangle as it is.
    const Vector2 shown{std::abs(m_uv.width), std::abs(m_uv.height)};
    // The size is that of the whole texture: a quarter of it on 100 units, at 2 pixels per unit,
    // asks for 800. An empty uv rectangle would divide by zero and takes the texture itself.
    mesh.m_texture = shown.x > 0 && shown.y > 0 ? m_texture->ForSize(area.Size() / shown * mesh.m_pixelsPerUnit) : m_texture;
    AddPicture(mesh.m_vertices, {area, 0, 0, m_color, m_color}, m_uv);
}

const bool RawImage::g_described = Describe<RawImage>("RawImage")
                                       .Property<&RawImage::GetTexture, &RawImage::SetTexture>("texture")
                                       .Property<&RawImage::UvRect, &RawImage::SetUvRect>("uv");

}
