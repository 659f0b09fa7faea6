#pragma once
// The screen over a battle: shows what the rules tell it. Without one a battle is always ready to go on.
#include "battle/BattleEnums.h"
#include "engine/core/Event.h"
#include "engine/core/Vectors.h"
#include "foundation/Around.h"
#include <string>

namespace engine {
class Transform;
}
namespace ZT {
class Variables;
}
class Actor;
class BattleActor;
class EnemyActor;

class BattleHud : public Around<BattleHud> {
public:
    virtual ~BattleHud() = default;

    virtual bool IsHudReady() const { return true; }
    virtual bool ClickHeroPortrait(); // fires the first special that is ready; false when none is

    virtual bool IsAsking() const { return false; }                                    // the player something, over the battle
    virtual void TellOverrun(const engine::Action<bool>& onClosed) { onClosed(true); } // of a war that has ended long ago

    virtual void OnStageReady(int /*stageIndex*/) {}
    virtual void ReadyGameTurn() {}
    virtual void TellNoMoveIsLeft() {} // all tiles are about to change places
    virtual void SetCombo(int /*combo*/, float /*comboStrength*/) {}
    virtual void AbortComboAnim() {}
    virtual void AddTileShake(int /*combo*/) {}
    virtual void AddBombShake() {}
    virtual void AddGemShake() {}
    virtual void ShowColumns(int /*first*/, int /*last*/) {} // lights them up
    virtual void HideColumns() {}

    // Positive points hurt, negative ones heal, 0 only tells what happened.
    virtual void OnEnemyDamaged(Actor&, int /*hp*/, eAttackStrength, engine::Vector3 /*hitPoint*/, bool /*willCounter*/) {}
    virtual void OnHeroDamaged(BattleActor&, int /*hp*/, eAttackStrength, bool /*willCounter*/) {}
    void OnActorDamaged(BattleActor& target, int hp, eAttackStrength strength, bool willCounter); // the one of these for its side
    virtual void OnManaBuff(BattleActor&) {}
    virtual void OnSpecialAttackFired(BattleActor& /*hero*/) {}
    virtual void ShowSpecialName(const std::string& /*name*/) {}
    virtual void OnWarBuffChange(float /*progress*/) {}

    virtual void PreWarmScreenEffect(const std::string& /*effect*/, int /*poolSize*/) {}
    virtual void FireScreenEffect(const std::string& /*effect*/) {}

    // The plate of an enemy; none when nothing shows one.
    virtual engine::Ref<ZT::Variables> AddPlinth(ZT::Variables* /*original*/, engine::Transform* /*anchor*/, EnemyActor&) { return {}; }
    virtual void SetPlinthEnabled(EnemyActor&, bool) {}
};
