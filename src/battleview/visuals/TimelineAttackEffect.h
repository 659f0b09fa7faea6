#pragma once
// An attack effect whose course a timeline tells: it stands on the root, beside the effect's player and the timeline's. Contact comes when the
// timeline says so, for all targets or one by one.
#include "battleview/visuals/IAttackVisualBehaviour.h"
#include "engine/core/Component.h"

namespace engine {
class TimelinePlayer;
}
namespace AttackVisuals {
class AttackVisualEffectPlayer;
}

class TimelineAttackEffect : public engine::Component, public AttackVisuals::IAttackVisualBehaviour {
public:
    void TargetContact(); // with all its targets
    const engine::Ref<BattleActor>& GetSource() const { return m_source; }
    const BattleActors& GetTargets() const { return m_targets; }
    engine::Ref<BattleActor> GetTarget(size_t index) const
    {
        return index < m_targets.size() ? m_targets[index] : engine::Ref<BattleActor>();
    }

    void PlayFire(BattleActor* owner, const BattleActors& targets) override { Play(owner, targets); }
    void PlayLand(BattleActor* owner, BattleActor& target) override { Play(owner, {&target}); }
    void PlayLand(BattleActor* owner, const BattleActors& targets) override { Play(owner, targets); }
    void Stop() override {}

private:
    void Play(BattleActor* owner, const BattleActors& targets);
    engine::Task Run();
    engine::Ref<AttackVisuals::AttackVisualEffectPlayer> m_player;
    engine::Ref<engine::TimelinePlayer> m_director;
    engine::Ref<BattleActor> m_source;
    BattleActors m_targets;
    static const bool g_described;
};
