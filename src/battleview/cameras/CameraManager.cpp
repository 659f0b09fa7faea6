#include "battleview/cameras/CameraManager.h"
#include "battleview/cameras/VirtualCamera.h"
#include "engine/core/Describe.h"
#include "engine/picture/Camera.h"
#include "foundation/Assert.h"
#include "foundation/Debug.h"

namespace ZT::CameraManager {

// What is known of an id and hasn't ended.
template <class T> static engine::Ref<T> Find(const std::unordered_map<std::string, engine::Ref<T>>& all, const std::string& id)
{
    const auto found = all.find(id);
    return found == all.end() ? engine::Ref<T>() : found->second;
}

void CameraManager::Awake()
{
    SceneSingleton::Awake();
    Provide(this);
}

void CameraManager::Register(VirtualCamera& camera)
{
    if (Find(m_cameras, camera.m_id)) return Debug::LogErrorFormat("Duplicate cameras with id {}", camera.m_id);
    m_cameras[camera.m_id] = &camera;
    if (camera.m_isStartCamera) Show(camera);
}

engine::Ref<VirtualCamera> CameraManager::GetCamera(const std::string& id) const
{
    const engine::Ref<VirtualCamera> camera = Find(m_cameras, id);
    Assert::TestFormat(camera, "Failed to find camera {}", id);
    return camera;
}

void CameraManager::AddTarget(const std::string& id, engine::Transform& target) { m_cameraTargets[id] = &target; }

engine::Ref<engine::Transform> CameraManager::GetTarget(const std::string& id) const
{
    const engine::Ref<engine::Transform> target = Find(m_cameraTargets, id);
    Assert::TestFormat(target, "Failed to find camera target {}", id);
    return target;
}

bool CameraManager::IsCameraActive(const VirtualCamera& camera) const
{
    return std::ranges::find(m_activeCameras, &camera) != m_activeCameras.end();
}

bool CameraManager::IsBeingUsed(const VirtualCamera& camera) const
{
    return NewestCamera() == &camera ||
           std::ranges::any_of(m_transitions, [&](const Transition& transition) { return transition->Uses(camera); });
}

engine::Ref<VirtualCamera> CameraManager::NewestCamera() const
{
    return m_activeCameras.empty() ? engine::Ref<VirtualCamera>() : m_activeCameras.back();
}

std::string CameraManager::GetActiveCameraId() const
{
    return m_activeCameras.empty() || !m_activeCameras.front() ? "" : m_activeCameras.front()->m_id;
}

void CameraManager::Show(VirtualCamera& camera)
{
    m_activeCameras.clear();
    camera.ActivateBehaviours();
    m_activeCameras.push_back(&camera);
    if (m_transitions.empty()) m_isCut = true;
}

void CameraManager::SnapToCamera(const std::string& cameraId)
{
    const engine::Ref<VirtualCamera> camera = GetCamera(cameraId);
    if (!camera) return;
    m_transitions.clear();
    Show(*camera);
}

CameraManager::Transition CameraManager::TransitionToCamera(const std::string& targetCameraId, float seconds,
                                                            CurveUtils::CurveType easeType)
{
    if (seconds > 0) return AddTransition(targetCameraId, std::make_shared<CurveTransition>(seconds, easeType));
    SnapToCamera(targetCameraId);
    return {};
}

CameraManager::Transition CameraManager::AddTransition(const std::string& targetCameraId, Transition transition)
{
    const engine::Ref<VirtualCamera> target = GetCamera(targetCameraId);
    if (!target) return {};
    if (m_activeCameras.empty() && m_transitions.empty()) {
        Show(*target);
        return {};
    }
    CameraTransition::Source start;
    if (!m_transitions.empty())
        start.m_transition = m_transitions.back();
    else if (NewestCamera() != target) // else it goes from where it stood to where it will
        start.m_camera = NewestCamera();
    if (const CameraTrackable* shown = Shown()) start.m_pose = CameraPose::Of(*shown);
    target->ActivateBehaviours();
    transition->Init(std::move(start), *target);
    m_transitions.push_back(transition);
    std::erase(m_activeCameras, target);
    m_activeCameras.push_back(target);
    return transition;
}

void CameraManager::Clear()
{
    m_activeCameras.clear();
    m_transitions.clear();
}

engine::Camera* CameraManager::RenderingCamera() const
{
    if (!m_camera) m_camera = engine::Camera::Main();
    return m_camera;
}

float CameraManager::Aspect() const { return RenderingCamera()->Aspect(); }
float CameraManager::NearClipPlane() const { return RenderingCamera()->NearClipPlane(); }
float CameraManager::FarClipPlane() const { return RenderingCamera()->FarClipPlane(); }

void CameraManager::FixedUpdate()
{
    const float seconds = float(engine::World::Current().GetClock().FixedStep());
    std::erase_if(m_activeCameras, [](const auto& camera) { return !camera; });
    UpdateCameras(seconds);
    ProcessFrame(seconds);
}

void CameraManager::UpdateCameras(float seconds)
{
    for (size_t i = 0; i < m_activeCameras.size(); ++i) m_activeCameras[i]->UpdateBehaviours(seconds);
}

void CameraManager::ProcessFrame(float seconds)
{
    for (const Transition& transition : m_transitions) transition->Update(seconds);
    DropFinished();
    const CameraTrackable* shown = Shown();
    m_hasPose = shown;
    if (!shown) return;
    if (std::exchange(m_isCut, false))
        m_pose.Jump(CameraPose::Of(*shown));
    else
        m_pose.Move(CameraPose::Of(*shown));
}

// One that is over waits behind one that isn't.
void CameraManager::DropFinished()
{
    while (!m_transitions.empty() && m_transitions.front()->IsFinished()) {
        const Transition over = m_transitions.front();
        m_transitions.erase(m_transitions.begin());
        for (const auto& camera : {over->Start().m_camera, over->Target()})
            if (camera && !IsBeingUsed(*camera)) std::erase(m_activeCameras, camera);
        over->ForgetStart();
    }
}

const CameraTrackable* CameraManager::Shown() const
{
    if (!m_transitions.empty()) return m_transitions.back().get();
    if (m_activeCameras.empty()) return nullptr;
    Assert::Test(m_activeCameras.size() == 1, "More than one camera active without transition");
    return m_activeCameras.front();
}

void CameraManager::Update()
{
    engine::Camera* camera = m_hasPose ? RenderingCamera() : nullptr;
    if (!camera) return;
    const CameraPose pose = m_pose.Seen();
    camera->SetFieldOfView(pose.m_fov);
    camera->GetTransform().SetPosition(pose.m_position);
    camera->GetTransform().SetRotation(pose.m_rotation);
}

// What follows the picture in the same frame finds the camera in its place.
const bool CameraManager::g_described = engine::Describe<CameraManager>("ZT.CameraManager.CameraManager").Order(-50);

}
