// Specials: whom they reach, and the wait until they are seen to.
#include "battle/actors/EnemyActor.h"
#include "battle/actors/PlayerHeroActor.h"
#include "battle/around/BattleHud.h"
#include "battle/around/BattleMission.h"
#include "battle/rules/M3Game.h"
#include "battle/rules/SpecialLanding.h"
#include "engine/core/World.h"
#include "foundation/lists/ListExtensions.h"
#include "gamedata/effects/SpecialKinds.h"

using engine::Ref;
using engine::World;
using eTarget = ActorSpecial::eSpecialTarget;
using eModifier = ActorSpecial::eSpecialModifier;

static bool WillBeAlive(const Ref<BattleActor>& actor) { return actor->WillBeAlive(); }
static bool IsTaunting(const Ref<BattleActor>& actor) { return actor->Buffs().HasBuff(eActorBuffType::Taunt); }

template <class T, class F> static engine::Scratch<T> Filter(const engine::Scratch<T>& actors, F isWanted)
{
    engine::Scratch<T> result;
    std::ranges::copy_if(actors, std::back_inserter(result), isWanted);
    return result;
}

// Without the dead whose place somebody else has taken.
BattleActors M3Game::GetActiveEnemies() const
{
    const Enemies active = Filter(m_enemyActors, [](const auto& enemy) { return enemy->IsActive(); });
    const auto isReplaced = [&](const Ref<EnemyActor>& enemy) {
        return !enemy->GetBattleActor()->WillBeAlive() && std::ranges::any_of(active, [&](const auto& other) {
            return other != enemy && &other->M3Position() == &enemy->M3Position();
        });
    };
    Enemies standing = Filter(active, [&](const auto& enemy) { return !isReplaced(enemy); });
    engine::SortInPlace(standing, [](const auto& enemy) { return enemy->M3Position().m_minColumn; });
    BattleActors result;
    for (const auto& enemy : standing) result.push_back(enemy->GetBattleActor());
    return result;
}

// One, and those beside it who will be alive.
static BattleActors WithNeighbours(BattleActor* actor, const BattleActors& row)
{
    if (!actor) return {};
    BattleActors result{actor};
    const auto place = std::ranges::find(row, actor, &Ref<BattleActor>::Get);
    if (place == row.end()) return result; // it stands in the background
    if (place != row.begin() && WillBeAlive(place[-1])) result.push_back(place[-1]);
    if (place + 1 != row.end() && WillBeAlive(place[1])) result.push_back(place[1]);
    return result;
}

static BattleActors Flanks(const BattleActors& row)
{
    const BattleActors alive = Filter(row, &WillBeAlive);
    if (alive.size() < 2) return alive;
    return {alive.front(), alive.back()};
}

static BattleActors OfColour(const BattleActors& actors, eTarget target, eTarget red)
{
    const auto colour = eElement(int(target) - int(red));
    return Filter(actors, [=](const auto& actor) { return actor->WillBeAlive() && actor->Color() == colour; });
}

BattleActors M3Game::GetSpecialTargets(BattleActor& attacker, const ActorSpecial::Effect& effect, const BattleActors& allies,
                                       const BattleActors& enemies, BattleActor* focusEnemy) const
{
    switch (effect.m_target) {
    case eTarget::Enemy: return focusEnemy ? BattleActors{focusEnemy} : BattleActors();
    case eTarget::EnemyAndAdjacent: return WithNeighbours(focusEnemy, enemies);
    case eTarget::AllEnemies: return Filter(enemies, &WillBeAlive);
    case eTarget::Self: return {&attacker};
    case eTarget::SelfAndAdjacent: return WithNeighbours(&attacker, allies);
    case eTarget::AllAllies: return Filter(allies, &WillBeAlive);
    case eTarget::RedEnemies:
    case eTarget::GreenEnemies:
    case eTarget::BlueEnemies:
    case eTarget::PurpleEnemies:
    case eTarget::YellowEnemies: return OfColour(enemies, effect.m_target, eTarget::RedEnemies);
    case eTarget::RedAllies:
    case eTarget::GreenAllies:
    case eTarget::BlueAllies:
    case eTarget::PurpleAllies:
    case eTarget::YellowAllies: return OfColour(allies, effect.m_target, eTarget::RedAllies);
    case eTarget::FlankEnemies: return Flanks(enemies);
    case eTarget::FlankAllies: return Flanks(allies);
    case eTarget::RandomEnemy: return GetRandomTargets(effect, enemies);
    case eTarget::RandomAlly: return GetRandomTargets(effect, allies);
    case eTarget::OtherAllies: return Filter(allies, [&](const auto& ally) { return ally != &attacker && ally->WillBeAlive(); });
    }
    return {};
}

// Shots go anywhere, at wrecks too. Only who picks each target once looks at whom.
BattleActors M3Game::GetRandomTargets(const ActorSpecial::Effect& effect, BattleActors sourceTargets) const
{
    const ActorSpecial::SpecialModifier* number = effect.GetModifier(eModifier::NumTargets);
    const ActorSpecial::SpecialModifier* withoutRepeat = effect.GetModifier(eModifier::NumTargetsNoRepeat);
    const int count = number ? number->m_threshold : withoutRepeat ? withoutRepeat->m_threshold : 1;
    if (withoutRepeat) sourceTargets = Filter(sourceTargets, &WillBeAlive);
    BattleActors targets;
    for (int i = 0; i < count && !sourceTargets.empty(); ++i)
        targets.push_back(withoutRepeat ? ZT::ListExtensions::PopRandomElement(sourceTargets)
                                        : ZT::ListExtensions::GetRandomElement(sourceTargets));
    return targets;
}

// Whom a modifier leaves out.
static bool IsRuledOut(const BattleActor& target, const ActorSpecial::SpecialModifier& modifier)
{
    const float limit = float(modifier.m_threshold) / 100;
    switch (modifier.m_modifier) {
    case eModifier::IfHealthAbove: return target.Health().NormalisedHealth() < limit;
    case eModifier::IfHealthBelow: return target.Health().NormalisedHealth() > limit;
    case eModifier::IfManaAbove: return target.Mana() < limit;
    case eModifier::IfManaBelow: return target.Mana() > limit;
    default: break;
    }
    const auto colour = ActorSpecial::g_specialModifierToColour.find(modifier.m_modifier);
    if (colour == ActorSpecial::g_specialModifierToColour.end()) return false;
    const bool isOnly = modifier.m_modifier <= eModifier::YellowOnly;
    return (target.Color() == colour->second) != isOnly;
}

SpecialTargets M3Game::GetSpecialTargets(BattleActor& attacker, const BattleActors& allies, const BattleActors& enemies,
                                         BattleActor* selection, Ref<BattleActor>& focusEnemy) const
{
    const bool isTaunted = std::ranges::any_of(enemies, &IsTaunting);
    const SpecialEffects& effects = attacker.GetSpecialEffects();
    focusEnemy = {};
    if (std::ranges::any_of(effects, [](const auto& effect) { return effect->IsAimed(); })) {
        focusEnemy = selection;
        const BattleActors choice =
            Filter(enemies, [&](const auto& enemy) { return enemy->WillBeAlive() && (!isTaunted || IsTaunting(enemy)); });
        if (!focusEnemy && !choice.empty()) focusEnemy = ZT::ListExtensions::GetRandomElement(choice);
    }
    SpecialTargets targets;
    for (const auto& effect : effects) {
        BattleActors reached = GetSpecialTargets(attacker, *effect, allies, enemies, focusEnemy);
        if (isTaunted)
            std::erase_if(reached,
                          [&](const auto& actor) { return !IsTaunting(actor) && std::ranges::find(enemies, actor) != enemies.end(); });
        for (const ActorSpecial::SpecialModifier& modifier : effect->m_specialModifiers) {
            if (modifier.m_modifier == eModifier::CancelPreviousEffect && !targets.empty())
                std::erase_if(targets.back(), [&](const auto& actor) { return std::ranges::find(reached, actor) != reached.end(); });
            std::erase_if(reached, [&](const auto& actor) { return IsRuledOut(*actor, modifier); });
        }
        targets.push_back(std::move(reached));
    }
    return targets;
}

std::shared_ptr<DelayedEffects> M3Game::ApplySpecial(BattleActor& attacker, SpecialTargets targets, bool isPlayerTurn)
{
    const SpecialEffects& specialEffects = attacker.GetSpecialEffects();
    const auto effects = std::allocate_shared<DelayedEffects>(engine::FromBlocks<DelayedEffects>(), attacker.Data()->SpecialVisuals,
                                                              specialEffects, targets);
    BattleActors opponents;
    for (const BattleActors& list : targets)
        for (const auto& actor : list)
            if (actor->ActorType() != attacker.ActorType() && std::ranges::find(opponents, actor) == opponents.end())
                opponents.push_back(actor);
    for (const auto& target : opponents) {
        const auto show = [&](eAttackStrength what) {
            effects->AddEffect(target, {target, [this, actor = target.Get(), source = Ref<BattleActor>(&attacker), what] {
                                            TriggerDamage(*actor, source, 0, eHitType::SPECIAL, what, false);
                                        }});
        };
        const bool isMissed = attacker.TestForMiss(), isDodged = target->TestForDodge();
        if (isMissed) show(eAttackStrength::MISS);
        if (isDodged) show(eAttackStrength::DODGE);
        if (isMissed || isDodged)
            for (BattleActors& list : targets) std::erase(list, target);
    }
    ApplySpecialEffects(eHitType::SPECIAL, *effects, &attacker, specialEffects, targets, isPlayerTurn);
    return effects;
}

void M3Game::TriggerSpecialAttack(BattleActor& hero)
{
    if (!ShouldBlockPlayerActions()) StartTask(ActivateSpecialAbility(&hero));
}

engine::Task M3Game::WaitForLanding(std::shared_ptr<SpecialLanding> landing, std::string whose)
{
    ++m_activeSpecialCount;
    co_await engine::Until([&] { return landing->IsOver(); });
    if (landing->IsLate() && std::exchange(m_warnVfxTimeout, false)) LogGameplayError("vfx_timeout_" + whose);
    --m_activeSpecialCount;
    landing->Finish();
}

engine::Task M3Game::ActivateSpecialAbility(Ref<BattleActor> hero)
{
    Ref<BattleActor> focus;
    const SpecialTargets targets = GetSpecialTargets(*hero, HeroActors(), GetActiveEnemies(),
                                                     m_selectedEnemy ? m_selectedEnemy->GetBattleActor() : Ref<BattleActor>(), focus);
    int activation = 0;
    if (focus) {
        activation = ++m_focusSpecialActivations;
        m_focusEnemy = *std::ranges::find_if(m_enemyActors, [&](const auto& enemy) { return enemy->GetBattleActor() == focus; });
    }
    if (m_spendMana) hero->SpendMana(m_totalTurns);
    BattleHud::Current().OnSpecialAttackFired(*hero);
    const auto landing = SpecialLanding::Play(ApplySpecial(*hero, targets, true), hero);
    BattleHud::Current().ShowSpecialName(hero->Data()->SpecialName);
    const auto index = std::ranges::find_if(m_playerActors, [&](const auto& one) { return one && one->GetBattleActor() == hero; });
    co_await WaitForLanding(landing, fmt::format("player_{}", index - m_playerActors.begin()));

    if (focus && activation == m_focusSpecialActivations) m_focusEnemy = {};
    if (ShouldWin()) {
        m_stageFinished = true;
        co_await engine::Seconds(1);
        BattleMission::Current().StageFinished(eMissionState::Won, int(m_enemyActors.size()));
    } else {
        CheckForLoss();
    }
    co_await CheckForEndOfTurnAction();
}

engine::Task M3Game::DoStandaloneSpecialEffect(eHitType hitType, SpecialTargets targets, SpecialEffects specialEffects,
                                               std::string visualId, bool isPlayerTurn)
{
    const auto visual = AttackVisualsParams::Instance()->FindDefinition(visualId);
    const auto effects = std::allocate_shared<DelayedEffects>(engine::FromBlocks<DelayedEffects>(), visual.get(), specialEffects, targets);
    ApplySpecialEffects(hitType, *effects, nullptr, specialEffects, targets, isPlayerTurn);
    co_await WaitForLanding(SpecialLanding::Play(effects, nullptr), visualId);
    CheckForWin();
}
