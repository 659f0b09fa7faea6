#pragma once
// Keeps the ears of the world where an object is.
#include "engine/core/Component.h"
#include "engine/core/WorldLocal.h"

class SceneAudioListener : public engine::Component {
public:
    static engine::Ref<SceneAudioListener> Instance(); // the one enabled last
    void SetTarget(engine::SceneObject* target) { m_target = target; }
    void ForceUpdate(); // follows at once
    void OnEnable() override;
    void LateUpdate() override { ForceUpdate(); }

private:
    engine::Ref<engine::SceneObject> m_target;
    static const bool g_described;
};
