// A track of a timeline whose clips each show a virtual camera. Where two overlap, the picture goes from the one to the other.
//
//     <ZT.CameraManager.CameraControlTrack seconds="0.5">
//         <ZT.CameraManager.CameraControlAsset camera="Cameras/close" start="0" length="1"/> ...
//     </ZT.CameraManager.CameraControlTrack>
#include "battleview/cameras/CameraManager.h"
#include "battleview/cameras/VirtualCamera.h"
#include "engine/core/Describe.h"
#include "engine/motion/TimelinePlayer.h"

namespace ZT::CameraManager {

class CameraControlBehaviour : public engine::ClipBehaviour {
public:
    explicit CameraControlBehaviour(engine::Ref<VirtualCamera> camera) : m_camera(camera) {}
    const engine::Ref<VirtualCamera> m_camera;
};

class CameraControlAsset : public engine::TimelineClip {
    std::unique_ptr<engine::ClipBehaviour> CreatePlayable(const engine::ClipContext& context) override
    {
        return std::make_unique<CameraControlBehaviour>(context.m_player.Resolve<VirtualCamera>(m_camera));
    }
    std::string m_camera;
    static const bool g_described;
};
const bool CameraControlAsset::g_described =
    engine::Describe<CameraControlAsset>("ZT.CameraManager.CameraControlAsset").Set<&CameraControlAsset::m_camera>("camera");

class CameraControlMixerBehaviour : public engine::TrackMixer {
public:
    CameraControlMixerBehaviour(CurveUtils::CurveType type, float seconds) : m_transitionInType(type), m_transitionInTime(seconds) {}

    void OnFrame(std::span<const Input> inputs) override
    {
        m_transitions.resize(inputs.size());
        for (size_t i = 0; i < inputs.size(); ++i) {
            const auto& camera = static_cast<CameraControlBehaviour&>(inputs[i].m_behaviour).m_camera;
            if (inputs[i].m_weight <= 0 || !camera) continue;
            if (i > 0)
                Show(*camera, inputs[i].m_weight, m_transitions[i]);
            else if (!std::exchange(m_hasStarted, true))
                CameraManager::Instance()->TransitionToCamera(camera->m_id, m_transitionInTime, m_transitionInType);
        }
    }

private:
    // As far on its way as the clip has come in.
    class TimelineTransition : public CameraTransition {
    public:
        bool IsFinished() const override { return Weight <= 0 || Weight >= 1; }
        void Update(float) override { m_pose = Lerp(StartPose(), TargetPose(), Weight); }
        float Weight = 0;
    };

    static void Show(VirtualCamera& camera, float weight, std::shared_ptr<TimelineTransition>& transition)
    {
        CameraManager& cameras = *CameraManager::Instance();
        if (transition && !transition->IsFinished()) {
            transition->Weight = weight;
        } else if (cameras.NewestCamera() != &camera) {
            if (weight >= 1) return cameras.SnapToCamera(camera.m_id);
            transition = std::make_shared<TimelineTransition>();
            transition->Weight = weight;
            cameras.AddTransition(camera.m_id, transition);
        }
    }

    CurveUtils::CurveType m_transitionInType;
    float m_transitionInTime;
    std::vector<std::shared_ptr<TimelineTransition>> m_transitions; // one for each clip
    bool m_hasStarted = false;
};

class CameraControlTrack : public engine::TimelineTrack {
    std::unique_ptr<engine::TrackMixer> CreateTrackMixer(const engine::ClipContext&) override
    {
        return std::make_unique<CameraControlMixerBehaviour>(m_transitionInType, m_transitionInTime);
    }
    CurveUtils::CurveType m_transitionInType = CurveUtils::CurveType::kNone; // to the first camera
    float m_transitionInTime = 1;
    static const bool g_described;
};
const bool CameraControlTrack::g_described = engine::Describe<CameraControlTrack>("ZT.CameraManager.CameraControlTrack")
                                                 .Set<&CameraControlTrack::m_transitionInType>("curve")
                                                 .Set<&CameraControlTrack::m_transitionInTime>("seconds");

}
