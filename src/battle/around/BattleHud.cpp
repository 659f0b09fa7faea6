#include "battle/around/BattleHud.h"
#include "battle/actors/Actor.h"
#include "battle/actors/PlayerHeroActor.h"
#include "battle/rules/M3Game.h"

bool BattleHud::ClickHeroPortrait()
{
    M3Game& game = *M3Game::Instance();
    for (const auto& hero : game.PlayerActors()) {
        BattleActor& actor = *hero->GetBattleActor();
        if (!actor.IsManaReady() || actor.Buffs().HasBuff(eActorBuffType::Silence)) continue;
        game.TriggerSpecialAttack(actor);
        return true;
    }
    return false;
}

void BattleHud::OnActorDamaged(BattleActor& target, int hp, eAttackStrength strength, bool willCounter)
{
    if (target.ActorType() == eActorType::PLAYER)
        OnHeroDamaged(target, hp, strength, willCounter);
    else if (target.ActorType() == eActorType::ENEMY && target.Owner().IsActive()) // a shot at one that is gone hits the road
        OnEnemyDamaged(*target.GetActor(), hp, strength, target.GetActor()->GetBoundsWorldCentre(), willCounter);
}
