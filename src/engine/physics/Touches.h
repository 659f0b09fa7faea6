#pragma once
// Remembers what a box touches and tells its object what has changed.
#include "engine/physics/BoxCollider.h"

namespace engine {

class Touches {
public:
    // Sends the message with Enter, Stay or Exit behind it, and with the other BoxCollider: "OnTrigger" or "OnCollision".
    void Report(SceneObject& object, const std::string& message, const std::vector<Ref<BoxCollider>>& touched);
    void Forget() { m_touched.clear(); }

private:
    std::vector<Ref<BoxCollider>> m_touched; // the last time
};

}
