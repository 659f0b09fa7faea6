#pragma once
// Shows specials, each by one effect that leaves the attacker and one that arrives at its targets. The battle goes on by what it is told of
// contact: BattleVisuals.h says when that may be.
#include "battle/around/BattleVisuals.h"
#include "foundation/scene/SceneSingleton.h"

namespace AttackVisuals {

class AttackVisualEffectPlayer;

class AttackVisualsController : public ZT::SceneSingleton<AttackVisualsController>, public BattleVisuals {
public:
    void PlayFireEffect(const VisualDefinition& definition, BattleActor* owner, BattleActors targets,
                        Contact targetContactCallback) override;
    bool TryPlayFireEffect(const VisualDefinition& definition, BattleActor* owner, const BattleActors& targets,
                           const Contact& targetContactCallback); // false: there is nothing to play
    float PlayLandEffect(const VisualDefinition& definition, BattleActor* owner, BattleActors targets,
                         Contact targetContactCallback) override;
    void PreWarmEffects(BattleActor& actor) override; // all that its specials can show
    void PreWarmEffect(const std::string& effect) override;
    void StopAll() override;
    engine::Ref<AttackVisualEffectPlayer> FindOrCreateEffect(const std::string& id);

    void OnPlayerDisabled(AttackVisualEffectPlayer& player); // a frame later it goes back to its pool
    void CancelLandings();                                   // those that haven't started yet

    void Awake() override;

private:
    engine::Task LandOneByOne(std::string id, engine::Ref<BattleActor> owner, BattleActors targets, Contact targetContactCallback);
    engine::Task DelayedStop(engine::Ref<AttackVisualEffectPlayer> player);
    int m_landings = 0; // raised when all that wait are cancelled
    static const bool g_described;
};

}
