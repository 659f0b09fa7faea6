#pragma once
// Hands out textures by name, such as "Avatars/default". So far only those that came with the game.
#include "engine/core/Event.h"
#include "foundation/scene/SceneSingleton.h"
#include <memory>
#include <string>

namespace engine {
class Texture;
}

class TextureManager : public ZT::SceneSingleton<TextureManager> {
public:
    using OnTextureLoaded = engine::Action<const std::string&, const std::shared_ptr<engine::Texture>&>; // none when there is no such
    bool IsBusy() const { return false; }
    void UnloadAllTextures() {}
    void Load(const std::string& textureName, const OnTextureLoaded& onLoaded);

private:
    static const bool g_described;
};
