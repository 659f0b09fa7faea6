#include "GoodSpecial.h"
#include "battle/actors/EnemyActor.h"
#include "battle/actors/PlayerHeroActor.h"
#include "battle/rules/M3Game.h"
#include "gamedata/effects/SpecialKinds.h"
#include "GoodSwap.h"

using enum eActorBuffType;
using eEffect = ActorSpecial::eSpecialEffect;

static bool Heals(const BattleActor& hero)
{
    return std::ranges::any_of(hero.GetSpecialEffects(), [](const auto& effect) {
        return effect->m_effect == eEffect::Heal || effect->m_effect == eEffect::HealExact || effect->m_effect == eEffect::Revive ||
               (effect->m_effect == eEffect::ApplyBuff && (effect->m_buff == HealPerTurn || effect->m_buff == HealExactPerTurn));
    });
}

struct Wounds {
    float m_worst = 0, m_mean = 0; // of those who stand, as shares of their health
};
static Wounds LookAtHeroes()
{
    Wounds wounds;
    int count = 0;
    for (const auto& hero : M3Game::Instance()->PlayerActors()) {
        if (hero->GetBattleActor()->Health().IsDead()) continue;
        const float wound = 1 - hero->GetBattleActor()->Health().NormalisedHealth();
        wounds.m_worst = std::max(wounds.m_worst, wound);
        wounds.m_mean += wound;
        ++count;
    }
    wounds.m_mean /= float(std::max(count, 1));
    return wounds;
}

struct Prey {
    float m_health = 0, m_soft = 0; // of all, and what specials could take of it without being struck back
    EnemyActor* m_best = nullptr;   // who strikes soon and can be beaten
};
static Prey LookAtEnemies()
{
    constexpr float TURN = 100; // of waiting counts as much as so much health
    const auto& enemies = M3Game::Instance()->GetEnemies();
    const auto taunts = [](const auto& enemy) {
        return enemy->GetBattleActor()->WillBeAlive() && enemy->GetBattleActor()->Buffs().HasBuff(Taunt);
    };
    const bool isTaunted = std::ranges::any_of(enemies, taunts);
    Prey prey;
    float least = std::numeric_limits<float>::max();
    for (const auto& enemy : enemies) {
        if (!enemy->IsActive() || !enemy->GetBattleActor()->WillBeAlive()) continue;
        const ActorBuffs& buffs = enemy->GetBattleActor()->Buffs();
        const float health = enemy->GetBattleActor()->TargetHealth();
        prey.m_health += health;
        if (isTaunted && !taunts(enemy)) continue;
        const float softness = std::max(0.1f, Softness(buffs) - buffs.GetBuffFactor(CounterAttack));
        prey.m_soft += health * softness;
        const float effort = TURN * float(enemy->MovesUntilAttack()) + health / softness;
        if (effort < least) least = effort, prey.m_best = enemy;
    }
    return prey;
}

BattleActor* FindGoodSpecial(bool isLastWave)
{
    constexpr float WOUND = 0.5f, WOUNDS = 0.25f, DANGER = 0.8f; // when to heal, and when all that helps is to strike
    constexpr float WORTH_IT = 1000;                             // in health: less is left for tiles, and the special for the next wave
    const Wounds wounds = LookAtHeroes();
    const Prey prey = LookAtEnemies();
    const bool isTimeToStrike = wounds.m_worst > DANGER || (prey.m_soft > prey.m_health / 2 && (isLastWave || prey.m_soft > WORTH_IT));
    const bool isTimeToHeal = wounds.m_worst > WOUND || wounds.m_mean > WOUNDS;
    for (const auto& one : M3Game::Instance()->PlayerActors()) {
        BattleActor& hero = *one->GetBattleActor();
        if (!hero.IsManaReady() || hero.Buffs().HasBuff(Silence)) continue;
        const bool isDrained = hero.Buffs().HasBuff(StealManaPerTurn);
        if (!isDrained && !(Heals(hero) ? isTimeToHeal : isTimeToStrike)) continue;
        if (prey.m_best) M3Game::Instance()->SetSelectedEnemy(prey.m_best->GetActor());
        return &hero;
    }
    return nullptr;
}
