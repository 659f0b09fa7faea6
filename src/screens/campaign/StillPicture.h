#pragma once
// Lets a camera draw its texture once, when something has changed before it: models that stand still cost nothing after that.
#include "engine/core/Component.h"

namespace engine {
class Camera;
}

class StillPicture : public engine::Component {
public:
    void Take();

private:
    engine::Task DrawOnce();
    engine::Ref<engine::Camera> m_camera;
    engine::TaskHandle m_drawing;
    static const bool g_described;
};
