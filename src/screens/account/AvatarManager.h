#pragma once
// Gets the pictures of players by their ids, and keeps the player's own one. An id below -1 is one of the pictures that came with the game,
// any other one from 0 on the picture that a player has uploaded.
#include "engine/core/Event.h"
#include "foundation/scene/SceneSingleton.h"
#include <map>
#include <memory>
#include <string>
#include <vector>

namespace engine {
class Texture;
}

class AvatarManager : public ZT::SceneSingleton<AvatarManager> {
public:
    using TexturePtr = std::shared_ptr<engine::Texture>;
    using Callback = engine::Action<const std::string&, const TexturePtr&>; // the name that was asked for, and none when there is no such
    static constexpr int NO_AVATAR = -1;

    static std::string GetTexName(const std::string& type, int id); // type: whose, such as "player"
    void LoadAvatar(const std::string& type, int id, const Callback& callback);
    void SetAvatar(const std::string& type, int id, const TexturePtr& texture); // only the player's own
    static void BlockPlayerAvatar(int playerId, float days);
    static void ResetMissingTexture(int id);

    void Start() override;

private:
    engine::Task Upload(std::string texName, std::string png);
    void OnTextureLoaded(const std::string& texName, const TexturePtr& texture);
    static void RemovePendingUpload(const std::string& texName);
    std::map<std::string, std::vector<Callback>> m_queue; // who waits for a texture that is being loaded
    static const bool g_described;
};
