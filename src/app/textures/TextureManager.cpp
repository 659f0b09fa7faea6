#include "app/textures/TextureManager.h"
#include "engine/core/Describe.h"
#include "engine/picture/Texture.h"

void TextureManager::Load(const std::string& textureName, const OnTextureLoaded& onLoaded)
{
    onLoaded(textureName, engine::Assets::Load<engine::Texture>("Textures/" + textureName));
}

const bool TextureManager::g_described = engine::Describe<TextureManager>("TextureManager");
