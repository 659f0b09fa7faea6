#include "engine/picture/Sprite.h"

namespace engine {

Sprite::Sprite(std::shared_ptr<Texture> texture) : m_texture(std::move(texture)), m_rect{0, 0, m_texture->Size().x, m_texture->Size().y} {}

Sprite::Sprite(std::shared_ptr<Texture> texture, Rect rect, Vector4 border) : m_texture(std::move(texture)), m_rect(rect), m_border(border)
{
}

Rect Sprite::Uv() const
{
    const Vector2 size = m_texture->Size();
    return {m_rect.x / size.x, m_rect.y / size.y, m_rect.width / size.x, m_rect.height / size.y};
}

// A picture of the content as a whole. It shares the texture with whoever asks for that.
static std::shared_ptr<Sprite> FromFile(const std::string& file)
{
    std::string path = file.substr(0, file.rfind('.'));
    path.erase(0, path.rfind("/pictures/") + 10);
    const std::shared_ptr<Texture> texture = Assets::Load<Texture>(path);
    return texture ? std::make_shared<Sprite>(texture) : nullptr;
}

const bool Sprite::g_kind =
    Assets::AddKind<Sprite>({{"Textures/", "pictures/", {".svg", ".png", ".jpg"}}, {"", "pictures/", {".svg", ".png", ".jpg"}}}, &FromFile);

}
