#pragma once
// Shows a texture, or the part of it that the uv rectangle names: of a download, a camera's target or a sheet of frames.
#include "engine/picture/Texture.h"
#include "engine/ui/canvas/Graphic.h"

namespace engine {

class RawImage : public Graphic {
public:
    const std::shared_ptr<Texture>& GetTexture() const { return m_texture; }
    void SetTexture(std::shared_ptr<Texture> texture);
    const Rect& UvRect() const { return m_uv; } // 0 to 1 from the bottom left
    void SetUvRect(Rect uv);
    void SetNativeSize();

protected:
    void Populate(UiMesh& mesh) override;

private:
    std::shared_ptr<Texture> m_texture;
    Rect m_uv{0, 0, 1, 1};
    static const bool g_described;
};

}
