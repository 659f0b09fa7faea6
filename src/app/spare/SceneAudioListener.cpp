#include "app/spare/SceneAudioListener.h"
#include "engine/core/Describe.h"

static const engine::WorldLocal<engine::Ref<SceneAudioListener>> g_instance;

engine::Ref<SceneAudioListener> SceneAudioListener::Instance() { return *g_instance; }
void SceneAudioListener::OnEnable() { *g_instance = this; }

void SceneAudioListener::ForceUpdate()
{
    if (m_target) GetTransform().SetPosition(m_target->GetTransform().Position());
}

const bool SceneAudioListener::g_described =
    engine::Describe<SceneAudioListener>("SceneAudioListener").Set<&SceneAudioListener::m_target>("target");
