#include "battle/around/BattleCamera.h"
#include "engine/picture/Camera.h"

using engine::Camera;

engine::Matrix4 BattleCamera::GetWorldtoViewportMatrix() const
{
    const engine::Ref<Camera> camera = Camera::Main();
    return camera ? camera->Projection() * camera->View() : engine::Matrix4();
}

float BattleCamera::Aspect() const
{
    const engine::Ref<Camera> camera = Camera::Main();
    return camera ? camera->Aspect() : USUAL_ASPECT;
}
