#pragma once
// A part of a texture, with the borders that keep their size when it is stretched. Any picture is also a sprite of its whole area.
#include "engine/picture/Texture.h"

namespace engine {

class Sprite : public Asset {
public:
    explicit Sprite(std::shared_ptr<Texture> texture);                        // all of it
    Sprite(std::shared_ptr<Texture> texture, Rect rect, Vector4 border = {}); // in pixels; left, bottom, right, top
    const std::shared_ptr<Texture>& GetTexture() const { return m_texture; }
    const Rect& GetRect() const { return m_rect; }
    const Vector4& Border() const { return m_border; }
    Rect Uv() const; // the rectangle from 0 to 1

private:
    std::shared_ptr<Texture> m_texture;
    Rect m_rect;
    Vector4 m_border;
    static const bool g_kind;
};

}
