#pragma once
// Shows somebody's picture in the image on its object, which has its own one for nobody.
#include "engine/core/Component.h"
#include <memory>
#include <string>

namespace engine {
class Sprite;
class Texture;
}

class AvatarWidget : public engine::Component {
public:
    static constexpr int NO_AVATAR = -1;
    void Init(int avatarId, const std::string& avatarType); // see AvatarManager
    void SetId(int id)
    {
        if (id != m_avatarId) Init(id, m_avatarType);
    }
    void SetType(const std::string& type)
    {
        if (type != m_avatarType) Init(m_avatarId, type);
    }
    int GetId() const { return m_avatarId; }

    void OnEnable() override;
    void OnDisable() override;

private:
    void KeepDefault();
    void ShowTexture(const std::shared_ptr<engine::Texture>& texture);
    void OnTextureLoaded(const std::string& texName, const std::shared_ptr<engine::Texture>& texture);
    void OnTextureUnloaded(const std::string& texName);

    std::string m_defaultType = "player", m_avatarType, m_texName; // the texture that it waits for or shows
    engine::Ref<engine::SceneObject> m_loadingState;               // shown until the picture is there
    int m_avatarId = NO_AVATAR;
    std::shared_ptr<engine::Sprite> m_defaultSprite; // that the image had
    bool m_initialised = false;
    static const bool g_described;
};
