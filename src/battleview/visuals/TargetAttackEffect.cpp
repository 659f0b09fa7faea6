#include "battleview/visuals/TargetAttackEffect.h"
#include "battle/actors/BattleActor.h"
#include "battleview/visuals/AttackVisualEffectPlayer.h"
#include "battleview/visuals/EffectPlaces.h"
#include "battleview/visuals/TimelineAttackEffect.h"
#include "engine/core/Describe.h"
#include "engine/core/Transform.h"

namespace Places = AttackVisuals::EffectPlaces;
using engine::Ref;
using engine::Vector3;

Ref<TimelineAttackEffect> TargetAttackEffect::Begin()
{
    const auto effect = GetAbove<TimelineAttackEffect>();
    m_source = effect ? effect->GetSource() : Ref<BattleActor>();
    m_target = {};
    return effect;
}

void TargetAttackEffect::Play()
{
    m_allTargets = true;
    const auto effect = Begin();
    if (!effect) return;
    if (m_aimAtCentreOfTargets) {
        engine::Bounds box;
        for (const auto& target : effect->GetTargets()) {
            const Vector3 place = Places::OnScreen(target);
            if (target == effect->GetTargets().front()) box.m_centre = place;
            box.Encapsulate(place);
        }
        m_avgPosition = box.m_centre;
    } else {
        m_target = effect->GetTarget(0);
        if (!m_target) return;
    }
    Place();
}

void TargetAttackEffect::Play(size_t index)
{
    const auto effect = Begin();
    if (effect) m_target = effect->GetTarget(index);
    if (m_target) Place();
}

void TargetAttackEffect::Place()
{
    Owner().SetActive(true);
    const Vector3 source = Places::OnScreen(m_source), target = m_target ? Places::OnScreen(m_target) : m_avgPosition;
    for (const auto& node : m_sourceEffects) node->SetPosition(source);
    for (const auto& node : m_targetRotateEffects)
        node->SetEulerAngles({0, 0, Places::AngleOf(engine::Vector2(node->Position() - target))});
    for (const auto& node : m_targetLandEffects) node->SetPosition(target);
}

void TargetAttackEffect::TargetContact()
{
    if (m_allTargets) {
        if (const auto effect = GetAbove<TimelineAttackEffect>()) effect->TargetContact();
    } else if (const auto player = GetAbove<AttackVisuals::AttackVisualEffectPlayer>()) {
        player->ReportContact({m_target});
    }
}

const bool TargetAttackEffect::g_described = engine::Describe<TargetAttackEffect>("TargetAttackEffect")
                                                 .Set<&TargetAttackEffect::m_sourceEffects>("source_effects")
                                                 .Set<&TargetAttackEffect::m_targetRotateEffects>("rotate_effects")
                                                 .Set<&TargetAttackEffect::m_targetLandEffects>("land_effects")
                                                 .Set<&TargetAttackEffect::m_aimAtCentreOfTargets>("aim_at_centre");
