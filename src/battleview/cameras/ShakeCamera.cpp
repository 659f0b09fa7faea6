// A clip that shakes the battle's camera: something heavy lands, or explodes.
//
//     <ShakeCamera start="0.1" length="0.4" knockback="0 0.1 -0.45" rotation="0 0 2"/>
#include "battle/around/BattleCamera.h"
#include "engine/core/Describe.h"
#include "engine/motion/TimelineClip.h"

class ShakeCamera : public engine::TimelineClip {
    class Behaviour : public engine::ClipBehaviour {
    public:
        explicit Behaviour(const ShakeCamera& clip) : m_clip(clip) {}
        void OnBehaviourPlay() override
        {
            BattleCamera::Current().CameraShake(m_clip.m_knockback, m_clip.m_rotation, float(m_clip.m_length));
        }

    private:
        const ShakeCamera& m_clip;
    };
    std::unique_ptr<engine::ClipBehaviour> CreatePlayable(const engine::ClipContext&) override
    {
        return std::make_unique<Behaviour>(*this);
    }
    engine::Vector3 m_knockback, m_rotation; // in the camera's directions, in degrees
    static const bool g_described;
};

const bool ShakeCamera::g_described =
    engine::Describe<ShakeCamera>("ShakeCamera").Set<&ShakeCamera::m_knockback>("knockback").Set<&ShakeCamera::m_rotation>("rotation");
