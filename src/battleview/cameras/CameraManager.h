#pragma once
// Shows a scene through its virtual cameras: one at a time, or the way from one to the next. Nobody else moves the camera that renders.
//
// Cameras move at fixed steps; what is seen runs smoothly between these.
//
//     CameraManager::Instance()->SnapToCamera("front");
//     CameraManager::Instance()->TransitionToCamera("finish", 0.8f);
#include "battle/around/BattleCamera.h"
#include "battleview/cameras/CameraTransition.h"
#include "engine/motion/Stepped.h"
#include "foundation/scene/SceneSingleton.h"
#include <string>
#include <unordered_map>
#include <vector>

namespace engine {
class Camera;
}

namespace ZT::CameraManager {

class CameraManager : public SceneSingleton<CameraManager>, public BattleCameras {
public:
    using Transition = std::shared_ptr<CameraTransition>;

    // A camera that isn't there is reported, and what is shown stays.
    void SnapToCamera(const std::string& cameraId);
    // None when it snaps: without time, or with nothing to start from.
    Transition TransitionToCamera(const std::string& targetCameraId, float seconds,
                                  CurveUtils::CurveType easeType = CurveUtils::CurveType::kSineInOut);
    Transition AddTransition(const std::string& targetCameraId, Transition transition);
    void Clear(); // what is shown stays

    void Register(VirtualCamera& camera);
    engine::Ref<VirtualCamera> GetCamera(const std::string& id) const;
    bool IsCameraActive(const VirtualCamera& camera) const; // it moves; it may be the one that is left
    bool IsBeingUsed(const VirtualCamera& camera) const;
    engine::Ref<VirtualCamera> NewestCamera() const; // that is shown, or on the way to be
    std::string GetActiveCameraId() const;           // of the oldest: in a transition the one that is left; empty without one

    // What cameras follow and look at: each actor by its id, and what scenes name.
    void AddTarget(const std::string& id, engine::Transform& target) override;
    engine::Ref<engine::Transform> GetTarget(const std::string& id) const;

    // Of the camera that renders.
    float Aspect() const; // width by height
    float NearClipPlane() const;
    float FarClipPlane() const;

    void Awake() override;
    void FixedUpdate() override;
    void Update() override;

private:
    engine::Camera* RenderingCamera() const;
    void Show(VirtualCamera& camera);
    void UpdateCameras(float seconds);
    void ProcessFrame(float seconds);
    void DropFinished();
    const CameraTrackable* Shown() const;

    mutable engine::Ref<engine::Camera> m_camera;
    std::unordered_map<std::string, engine::Ref<VirtualCamera>> m_cameras;
    std::unordered_map<std::string, engine::Ref<engine::Transform>> m_cameraTargets;
    std::vector<engine::Ref<VirtualCamera>> m_activeCameras; // the newest last
    std::vector<Transition> m_transitions;                   // likewise
    engine::Stepped<CameraPose> m_pose;
    bool m_isCut = true;    // the next pose is shown at once
    bool m_hasPose = false; // there was something to show
    static const bool g_described;
};

}
