#pragma once
// The part of a timeline effect that is seen at one target, or the only part for all of them. It stands below the effect's root and has a
// timeline of its own, which the effect's timeline plays.
#include "battle/around/BattleVisuals.h"
#include "engine/core/Component.h"
#include "engine/core/Vectors.h"

namespace engine {
class Transform;
}
class TimelineAttackEffect;

class TargetAttackEffect : public engine::Component {
public:
    void Play();             // for all targets
    void Play(size_t index); // for that one; without it nothing is shown
    void TargetContact();

private:
    engine::Ref<TimelineAttackEffect> Begin();
    void Place();
    std::vector<engine::Ref<engine::Transform>> m_sourceEffects;       // put where it comes from
    std::vector<engine::Ref<engine::Transform>> m_targetRotateEffects; // turned so that their lower end points to the target
    std::vector<engine::Ref<engine::Transform>> m_targetLandEffects;   // put where it lands
    bool m_aimAtCentreOfTargets = false;                               // else at the first, when it is for all
    engine::Ref<BattleActor> m_source, m_target;
    bool m_allTargets = false;
    engine::Vector3 m_avgPosition; // of all targets, in pixels
    static const bool g_described;
};
