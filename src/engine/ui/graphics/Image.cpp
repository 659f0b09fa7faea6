/*
 * Turns a sprite, or a plain area, into quads for the canvas, and tells the layout the sprite's
 * size. Populate picks the texture first, then goes one of two ways: AddSliced builds up to nine
 * pieces, while the other types give a single shape, which Filled may cut down. Area and uv
 * rectangle go through the same steps, so that the picture is cut and not squeezed.
 */
#include "engine/ui/graphics/Image.h"
#include "engine/core/Describe.h"
#include "engine/picture/UiShapes.h"

namespace engine {

void Image::SetSprite(std::shared_ptr<Sprite> sprite)
{
    if (sprite == m_sprite) return;
    m_sprite = std::move(sprite);
    MarkChanged();
    // The sprite's size is what Sizes reports, so the layout has to hear of a new one.
    if (IsRunning()) Layout::NoteChange(Owner());
}

void Image::SetImageType(eImageType type)
{
    m_type = type;
    MarkChanged();
}

void Image::SetFillAmount(float amount)
{
    // Clamped before the comparison, so 1.5 on a full image changes nothing.
    amount = std::clamp(amount, 0.0f, 1.0f);
    if (std::exchange(m_fill, amount) != amount) MarkChanged();
}

void Image::SetKeepsAspect(bool keeps)
{
    m_keepsAspect = keeps;
    MarkChanged();
}

void Image::SetBorderScale(float scale)
{
    m_borderScale = scale;
    MarkChanged();
}

void Image::SetNativeSize()
{
    if (m_sprite) GetRect().SetSize(m_sprite->GetRect().Size());
}

// The middle value is the sprite's size along the axis, one unit for each pixel as in
// SetNativeSize. Without a sprite it is -1, like the other two.
LayoutSizes Image::Sizes(eAxis axis) const { return {-1, m_sprite ? Along(axis, m_sprite->GetRect().Size()) : -1, -1}; }

Rect FitInside(const Rect& area, Vector2 shape)
{
    if (shape.x <= 0 || shape.y <= 0) return area;
    // The smaller of the two scales fits both ways: a shape of 50 by 50 in an area of 200 by 100
    // gets the scale 2 and becomes 100 by 100, with 50 free on either side.
    const Vector2 size = shape * std::min(area.width / shape.x, area.height / shape.y), corner = area.Centre() - size / 2;
    return {corner.x, corner.y, size.x, size.y};
}

Rect Image::Filled(const Rect& whole) const
{
    Rect part = whole;
    // Populate calls this for the area and for the uv rectangle. From the right with a fill of
    // 0.25, an area from 0 to 200 becomes 150 to 200, and a uv range from 0 to 1 becomes 0.75 to
    // 1. Left and bottom keep the corner as it is.
    const bool isAcross = m_fillFrom == eFillFrom::Left || m_fillFrom == eFillFrom::Right;
    (isAcross ? part.width : part.height) *= m_fill;
    if (m_fillFrom == eFillFrom::Right) part.x = whole.XMax() - part.width;
    if (m_fillFrom == eFillFrom::Top) part.y = whole.YMax() - part.height;
    return part;
}

void Image::Populate(UiMesh& mesh)
{
    Rect area = GetRect().LocalRect();
    if (m_sprite) {
        if (m_keepsAspect) area = FitInside(area, m_sprite->GetRect().Size());
        // The share of the texture that the sprite covers. Dividing by it gives the size at which
        // the whole texture would show: a quarter of its width on 100 units, at 2 pixels per unit,
        // makes 800 pixels.
        const Vector2 share = m_sprite->GetRect().Size() / m_sprite->GetTexture()->Size();
        const bool isStretched = m_type != eImageType::Sliced;
        mesh.m_texture = isStretched && share.x > 0 && share.y > 0
                             ? m_sprite->GetTexture()->ForSize(area.Size() / share * mesh.m_pixelsPerUnit)
                             : m_sprite->GetTexture();
    } else {
        mesh.m_texture = nullptr;
    }
    // Sliced without a sprite goes on below as a plain box. Sliced pieces have no round corners.
    if (m_type == eImageType::Sliced && m_sprite) return AddSliced(mesh, area);
    Rect uv = m_sprite ? m_sprite->Uv() : Rect{0, 0, 1, 1};
    if (m_type == eImageType::Filled) {
        if (m_fill <= 0) return;
        area = Filled(area);
        uv = Filled(uv);
    }
    const UiBox box{area, m_radius, 0, m_color, m_color};
    if (m_sprite)
        AddPicture(mesh.m_vertices, box, uv);
    else
        AddBox(mesh.m_vertices, box);
}

void Image::AddSliced(UiMesh& mesh, const Rect& area) const
{
    const Vector4 border = m_sprite->Border();
    const Rect &pixels = m_sprite->GetRect(), uv = m_sprite->Uv();
    // Borders that don't both fit shrink together.
    auto edges = [this](float from, float size, float lower, float upper) {
        // With borders of 20 and 20 on a width of 30 the scale is 0.75, which leaves 15 for each
        // and nothing for the middle. Each axis shrinks by itself.
        const float scale = m_borderScale * std::min(1.0f, size / std::max(1e-6f, (lower + upper) * m_borderScale));
        return std::array{from, from + lower * scale, from + size - upper * scale, from + size};
    };
    // These use the sprite's full borders even when the edges above shrink, so a border is scaled
    // down and not cut off.
    auto uvEdges = [](float from, float size, float lower, float upper, float whole) {
        return std::array{from, from + size * lower / whole, from + size * (1 - upper / whole), from + size};
    };
    const std::array xs = edges(area.x, area.width, border.x, border.z), ys = edges(area.y, area.height, border.y, border.w);
    const std::array us = uvEdges(uv.x, uv.width, border.x, border.z, pixels.width),
                     vs = uvEdges(uv.y, uv.height, border.y, border.w, pixels.height);
    for (size_t row = 0; row < 3; ++row)
        for (size_t column = 0; column < 3; ++column) {
            const Rect part{xs[column], ys[row], xs[column + 1] - xs[column], ys[row + 1] - ys[row]};
            const Rect partUv{us[column], vs[row], us[column + 1] - us[column], vs[row + 1] - vs[row]};
            // Skips the pieces that a missing border or a used-up middle leaves empty.
            if (part.width > 0 && part.height > 0) AddPicture(mesh.m_vertices, {part, 0, 0, m_color, m_color}, partUv);
        }
}

const bool Image::g_described = Describe<Image>("Image")
                                    .Property<&Image::GetSprite, &Image::SetSprite>("sprite")
                                    .Property<&Image::GetImageType, &Image::SetImageType>("type")
                                    .Property<&Image::FillAmount, &Image::SetFillAmount>("fill")
                                    .Set<&Image::m_fillFrom>("fill_from")
                                    .Set<&Image::m_radius>("radius")
                                    .Property<&Image::BorderScale, &Image::SetBorderScale>("border_scale")
                                    .Property<&Image::KeepsAspect, &Image::SetKeepsAspect>("keep_aspect");

}
