#include "battleview/cameras/VirtualCamera.h"
#include "battleview/cameras/CameraManager.h"
#include "engine/core/Describe.h"
#include "engine/core/Transform.h"

namespace ZT::CameraManager {

engine::Vector3 VirtualCamera::Position() const { return GetTransform().Position() + PositionOffset; }
engine::Quaternion VirtualCamera::Rotation() const { return GetTransform().Rotation() * RotationOffset; }

void VirtualCamera::ResetOffsets()
{
    PositionOffset = {};
    RotationOffset = {};
}

void VirtualCamera::Awake()
{
    if (m_id.empty()) m_id = Name();
}

void VirtualCamera::Start()
{
    ResetOffsets();
    m_behaviours = Owner().GetAllBelow<ICameraBehaviour>(true);
    CameraManager::Instance()->Register(*this);
}

void VirtualCamera::ActivateBehaviours()
{
    for (const auto& behaviour : m_behaviours)
        if (behaviour) behaviour->CameraActivated(*this);
}

void VirtualCamera::UpdateBehaviours(float seconds)
{
    ResetOffsets();
    for (const auto& behaviour : m_behaviours)
        if (behaviour) behaviour->UpdateCameraBehaviour(*this, seconds);
}

const bool VirtualCamera::g_described = engine::Describe<VirtualCamera>("ZT.CameraManager.VirtualCamera")
                                            .Set<&VirtualCamera::m_id>("id")
                                            .Set<&VirtualCamera::m_fov>("field_of_view")
                                            .Set<&VirtualCamera::m_isStartCamera>("start");

}
