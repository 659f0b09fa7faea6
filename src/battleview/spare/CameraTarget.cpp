#include "battleview/spare/CameraTarget.h"
#include "battleview/cameras/CameraManager.h"
#include "engine/core/Describe.h"

namespace ZT::CameraManager {

void CameraTarget::Start() { CameraManager::Instance()->AddTarget(m_id, GetTransform()); }

void CameraTarget::SetID(std::string id)
{
    m_id = std::move(id);
    CameraManager::Instance()->AddTarget(m_id, GetTransform());
}

const bool CameraTarget::g_described = engine::Describe<CameraTarget>("ZT.CameraManager.CameraTarget").Set<&CameraTarget::m_id>("id");

}
