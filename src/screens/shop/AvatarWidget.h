#pragma once
// Shows somebody's picture in the image on its object. So far only the pictures that came with the game, whose ids are below -1; for
// anybody else the image keeps its own.
#include "engine/core/Component.h"
#include <memory>

namespace engine {
class Sprite;
}

class AvatarWidget : public engine::Component {
public:
    static constexpr int NO_AVATAR = -1;
    void SetId(int id);
    int GetId() const { return m_avatarId; }

private:
    int m_avatarId = NO_AVATAR;
    std::shared_ptr<engine::Sprite> m_default; // that the image had
    bool m_initialised = false;
    static const bool g_described;
};
