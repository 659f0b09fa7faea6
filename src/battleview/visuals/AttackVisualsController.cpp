#include "battleview/visuals/AttackVisualsController.h"
#include "battle/actors/BattleActor.h"
#include "battleview/visuals/AttackVisualEffectPlayer.h"
#include "battleview/visuals/AttackVisualsEffectPool.h"
#include "engine/core/Describe.h"
#include "foundation/lists/ListExtensions.h"
#include "mission/hud/Match3HUD.h"

namespace AttackVisuals {

using engine::Ref;

static eActorVisual VisualOf(const BattleActor* actor) { return actor ? actor->VisualType() : eActorVisual::HERO_CARD; }

// A battle without a screen has nothing to show them on.
static Ref<AttackVisualsEffectPool> FindPool()
{
    return Match3HUD::Loaded() ? AttackVisualsEffectPool::Instance() : Ref<AttackVisualsEffectPool>();
}

void AttackVisualsController::Awake()
{
    SceneSingleton::Awake();
    Provide(this);
}

Ref<AttackVisualEffectPlayer> AttackVisualsController::FindOrCreateEffect(const std::string& id)
{
    const auto pool = FindPool();
    return pool && !id.empty() ? pool->FindOrCreate(id) : Ref<AttackVisualEffectPlayer>();
}

void AttackVisualsController::PlayFireEffect(const VisualDefinition& definition, BattleActor* owner, BattleActors targets,
                                             Contact targetContactCallback)
{
    if (!TryPlayFireEffect(definition, owner, targets, targetContactCallback)) targetContactCallback(targets);
}

bool AttackVisualsController::TryPlayFireEffect(const VisualDefinition& definition, BattleActor* owner, const BattleActors& targets,
                                                const Contact& targetContactCallback)
{
    if (targets.empty()) return false;
    const auto effect = FindOrCreateEffect(definition.GetFireEffect(VisualOf(owner)));
    if (!effect) return false;
    effect->Fire(owner, targets, targetContactCallback);
    return true;
}

// The first target decides how it looks for all of them.
float AttackVisualsController::PlayLandEffect(const VisualDefinition& definition, BattleActor* owner, BattleActors targets,
                                              Contact targetContactCallback)
{
    if (targets.empty()) return 0;
    const std::string& id = definition.GetLandEffect(VisualOf(targets.front()));
    const auto effect = FindOrCreateEffect(id);
    if (!effect) {
        targetContactCallback(targets);
        return 0;
    }
    const float duration = effect->m_duration;
    if (!effect->m_perTarget) {
        effect->Land(owner, targets, std::move(targetContactCallback));
        return duration;
    }
    const float stagger = effect->m_staggerTime * float(targets.size() - 1);
    if (effect->m_randomise) ZT::ListExtensions::Reshuffle(targets);
    StartTask(LandOneByOne(id, owner, std::move(targets), std::move(targetContactCallback)));
    return duration + stagger;
}

engine::Task AttackVisualsController::LandOneByOne(std::string id, Ref<BattleActor> owner, BattleActors targets,
                                                   Contact targetContactCallback)
{
    const int landings = m_landings;
    for (const Ref<BattleActor>& target : targets) {
        const auto effect = target ? FindOrCreateEffect(id) : Ref<AttackVisualEffectPlayer>();
        if (!effect) continue;
        effect->Land(owner, *target, targetContactCallback);
        if (effect->m_staggerTime > 0) co_await engine::Seconds(double(effect->m_staggerTime));
        if (landings != m_landings) co_return;
    }
}

void AttackVisualsController::StopAll()
{
    if (const auto effects = AttackVisualsEffectPool::Instance()) effects->StopAll();
}

void AttackVisualsController::CancelLandings() { ++m_landings; }

void AttackVisualsController::OnPlayerDisabled(AttackVisualEffectPlayer& player)
{
    if (IsRunning()) StartTask(DelayedStop(&player));
}

engine::Task AttackVisualsController::DelayedStop(Ref<AttackVisualEffectPlayer> player)
{
    const int play = player->Plays();
    co_await engine::NextFrame();
    if (player && player->Plays() == play) player->Stop();
}

void AttackVisualsController::PreWarmEffect(const std::string& effect)
{
    if (const auto pool = FindPool()) pool->PreWarm(effect);
}

void AttackVisualsController::PreWarmEffects(BattleActor& actor)
{
    for (const SpecialVisual& visual : actor.Data()->SpecialVisuals) {
        const VisualDefinition& definition = visual.m_visualDef;
        PreWarmEffect(definition.GetFireEffect(actor.VisualType()));
        if (ActorSpecial::TargetsAllies(visual.m_target)) {
            PreWarmEffect(definition.GetLandEffect(actor.VisualType())); // its friends look like it
        } else if (actor.VisualType() == eActorVisual::HERO_CARD) {
            PreWarmEffect(definition.m_characterLandEffect);
            PreWarmEffect(definition.m_vehicleLandEffect);
        } else {
            PreWarmEffect(definition.m_cardLandEffect);
        }
    }
}

const bool AttackVisualsController::g_described = engine::Describe<AttackVisualsController>("AttackVisuals.AttackVisualsController");

}
