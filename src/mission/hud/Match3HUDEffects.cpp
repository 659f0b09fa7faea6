// What attacks do to the screen while they are shown, and the battle items.
#include "battle/actors/Actor.h"
#include "battle/actors/EnemyActor.h"
#include "battle/rules/M3Game.h"
#include "engine/core/World.h"
#include "engine/picture/Camera.h"
#include "engine/ui/canvas/RectTransform.h"
#include "foundation/Debug.h"
#include "gamedata/effects/SpecialKinds.h"
#include "mission/hud/BattleItemTarget.h"
#include "mission/hud/BattleItemWidget.h"
#include "mission/hud/Match3HUD.h"
#include "mission/hud/PlayerHeroWidget.h"
#include "ui/dd/Variables.h"

using engine::RectTransform;
using engine::Ref;
using engine::SceneObject;
using engine::World;
using Target = ActorSpecial::eSpecialTarget;

// Measured between neighbouring portraits, so a position in the team times this gives a shift
// along the row.
static constexpr float PORTRAIT_STEP = 214; // units from one portrait to the next

// The first call for an effect decides the size of its pool: a later one returns at once, even if
// it asks for more copies. Effects are kept under their bare name, while the template is looked up
// under "AttackEffects/".
void Match3HUD::PreWarmScreenEffect(const std::string& effect, int poolSize)
{
    if (effect.empty() || m_screenEffectPools.contains(effect)) return;
    ZT::SimpleSceneObjectPool& pool = m_screenEffectPools[effect];
    pool.m_template = World::Current().FindTemplate("AttackEffects/" + effect);
    pool.Init(&Owner().Child(0), poolSize);
}

void Match3HUD::FireScreenEffect(const std::string& effect)
{
    if (effect.empty()) return;
    // Makes sure that the pool exists, so that at() below finds its entry. An effect that was
    // never warmed up starts with a pool of one.
    PreWarmScreenEffect(effect, 1);
    const Ref<SceneObject> copy = m_screenEffectPools.at(effect).GetFreeGO();
    if (!copy) return;
    copy->SetParent(&Owner().Child(0), false);
    copy->SetActive(true);
}

Ref<engine::Transform> Match3HUD::GetCardWidgetTransform(const BattleActor& hero) const
{
    const Ref<PlayerHeroWidget> portrait = FindPortrait(hero);
    return portrait ? &portrait->GetTransform() : &Owner().Child(0).GetTransform();
}

// The offset replaces the pivot's position and isn't added to it, so repeated calls don't pile up,
// and the pivot stays where the last call put it. A pivot missing from the template is skipped.
void Match3HUD::SetShake(Vector2 offset, bool hero)
{
    if (const Ref<RectTransform>& pivot = hero ? m_heroShakePivot : m_rootShakePivot) pivot->SetAnchoredPosition(offset);
}

void Match3HUD::DarkenHeroes(const BattleActors& targets)
{
    const M3PlayerTeam::HeroTeam& team = M3PlayerTeam::Instance()->Heroes;
    // These start values are the "nobody found" case: if no target belongs to the team, first
    // stays behind its end and last before its start. With a team of five the left panel then goes
    // to 535 and the right one to -535, past each other.
    int first = int(team.size()), last = -1;
    for (const Ref<BattleActor>& target : targets)
        for (int i = 0; target && i < int(team.size()); ++i)
            if (team[size_t(i)] == target->Data()) first = std::min(first, i), last = std::max(last, i);
    const auto show = [](const Ref<RectTransform>& panel, float x) {
        if (!panel) return;
        panel->Owner().SetActive(false); // its movement starts anew
        panel->Owner().SetActive(true);
        panel->SetAnchoredPosition({x, panel->AnchoredPosition().y});
    };
    // Only the outermost targets count, so a portrait between two targets stays bright as well. If
    // the third hero is the only target, first and last are both 2, and the panels go to -107 and
    // 107, half a step to either side of the middle.
    show(m_darkenLeft, (float(first) - 2.5f) * PORTRAIT_STEP);
    show(m_darkenRight, (float(last) - 1.5f) * PORTRAIT_STEP);
}

// Brings both kinds of actors to the same scale, so that projectiles can fly between them. Enemies
// are projected through the main camera. Portraits are already placed on the picture, so dividing
// by its size is enough: 300 on a width of 1200 gives 0.25.
engine::Vector3 Match3HUD::GetViewportPos(const BattleActor& actor) const
{
    if (actor.ActorType() == eActorType::ENEMY) return actor.GetActor()->GetViewportBounds(*engine::Camera::Main()).m_centre;
    const Ref<PlayerHeroWidget> portrait = FindPortrait(actor);
    if (!portrait) return {};
    return {Vector2(portrait->GetTransform().Position()) / engine::Picture::Instance().Size(), 1};
}

void Match3HUD::FireSpecialProjectile(const BattleActor& from, BattleActor& to, const std::string& projectileName, float duration)
{
    if (&from != &to) FireSpecialProjectile(GetViewportPos(from), to, projectileName, duration);
}

// The name only decides whether something flies; the sprite is a copy of m_specialProjectile. A
// missing template means no flight and no error.
void Match3HUD::FireSpecialProjectile(Vector3 fromPos, BattleActor& to, const std::string& projectileName, float duration)
{
    if (!projectileName.empty() && m_specialProjectile) StartTask(FlyProjectile(fromPos, &to, duration));
}

// Flies one pooled sprite in a straight line. The pool grows by a copy whenever all its sprites
// are under way, and a sprite counts as free while it is inactive.
engine::Task Match3HUD::FlyProjectile(Vector3 from, Ref<BattleActor> to, float duration)
{
    const auto isFree = [](const Ref<RectTransform>& sprite) { return !sprite->Owner().IsActiveSelf(); };
    auto free = std::ranges::find_if(m_projectilePool, isFree);
    if (free == m_projectilePool.end()) {
        SceneObject& first = m_specialProjectile->Owner();
        free = m_projectilePool.insert(free, &RectTransform::Of(World::Current().InstantiateAsleep(first, first.Parent())));
    }
    // Held by a Ref of its own, as another flight may enlarge the pool during the waits below and
    // make the iterator invalid. Activating it before the first wait keeps other flights from
    // taking it.
    const Ref<RectTransform> sprite = *free;
    sprite->Owner().SetActive(true);
    // Taken once at the start, so the sprite doesn't follow a target that moves. A way straight up
    // turns it by 90 degrees, one to the right by none.
    const Vector3 target = GetViewportPos(*to), way = target - from;
    sprite->SetLocalEulerAngles({0, 0, std::atan2(way.y, way.x) * 180 / std::numbers::pi_v<float>});
    // With a duration of 0.5 and frames of 0.1, t grows by 0.2 a frame. The check for the end
    // comes after the wait, so the sprite is also shown for a frame on its target. A duration of
    // zero goes from start to target in one step, without dividing by it.
    for (float t = 0;; t = duration > 0 ? std::min(t + World::Current().DeltaTime() / duration, 1.f) : 1) {
        const Vector2 place(Lerp(from, target, t));
        sprite->SetAnchors(place, place);
        sprite->SetAnchoredPosition({});
        co_await engine::NextFrame();
        if (t >= 1) break;
    }
    sprite->Owner().SetActive(false);
}

// Battle items

int Match3HUD::GetBattleItemTargetIndex(const BattleActor& actor) const
{
    // Markers no longer needed are switched off but stay in the list, so an inactive one mustn't
    // count.
    const auto marks = [&](const Ref<BattleItemTarget>& mark) { return mark->Owner().IsActiveSelf() && mark->Target().Get() == &actor; };
    const auto found = std::ranges::find_if(m_targetWidgets, marks);
    return found == m_targetWidgets.end() ? -1 : int(found - m_targetWidgets.begin());
}

static bool IsAimedAtEnemies(Target target)
{
    return target == Target::Enemy || target == Target::EnemyAndAdjacent || target == Target::AllEnemies;
}

static bool IsAimedAtHeroes(Target target)
{
    return target == Target::Self || target == Target::SelfAndAdjacent || target == Target::AllAllies;
}

// Grows the list by one copy at most, so indices have to be asked for in order, without gaps. The
// reference is to the widget, not to its slot in the list, and outlasts later growth.
BattleItemTarget& Match3HUD::TargetWidget(size_t index)
{
    if (index == m_targetWidgets.size()) {
        SceneObject& original = m_itemTargetTemplate->Owner();
        m_targetWidgets.push_back(World::Current().InstantiateAsleep(original, original.Parent()).Get<BattleItemTarget>());
    }
    return *m_targetWidgets[index];
}

void Match3HUD::BattleItemClicked(BattleItemWidget& widget)
{
    if (m_selectedItem) m_selectedItem->Deselect();
    m_selectedItem = &widget;
    m_itemTargetTemplate->Owner().SetActive(false);
    m_dd->SetVariable("battle_item_selected", true);
    m_dd->SetVariable("battle_item_id", widget.Item()->m_id);

    size_t count = 0;
    // Fills the markers from the first on. The number given to Init is the marker's place in
    // m_targetWidgets, the same that GetBattleItemTargetIndex finds.
    const auto mark = [&](BattleActor& actor, Vector3 place) {
        BattleItemTarget& marker = TargetWidget(count);
        marker.Init(actor, int(count++));
        marker.GetTransform().SetPosition(place);
        marker.Owner().SetActive(true);
    };
    const auto& effects = widget.Item()->m_effects;
    // The first effect alone decides who is marked, and an item without effects marks enemies. A
    // target of neither group below marks nobody.
    const Target target = effects.empty() ? Target::Enemy : effects.front().m_target;
    if (IsAimedAtEnemies(target)) {
        // Markers are placed in units of the picture, so the viewport position is scaled back up:
        // 0.25 on a width of 1200 gives 300.
        for (const Ref<EnemyActor>& enemy : M3Game::Instance()->GetEnemies())
            if (enemy && enemy->IsActive() && enemy->Health().IsAlive())
                mark(*enemy->GetBattleActor(), GetViewportPos(*enemy->GetBattleActor()) * Vector3(engine::Picture::Instance().Size()));
    } else if (IsAimedAtHeroes(target)) {
        // There is a first effect here, as an item without any went to the enemies above. A
        // revival marks only the dead, everything else only the living.
        const bool wantsDead = effects.front().m_effect == ActorSpecial::eSpecialEffect::Revive;
        for (const Ref<PlayerHeroWidget>& portrait : m_playerHeroWidgets)
            if (portrait->Hero() && portrait->IsDead() == wantsDead) mark(*portrait->BattleActor(), portrait->GetTransform().Position());
    }
    // Puts away what an earlier, longer selection left: with three marks now and five before,
    // those at 3 and 4 go off. FindItemTargets relies on this, as it takes active markers for
    // targets.
    for (size_t i = count; i < m_targetWidgets.size(); ++i) m_targetWidgets[i]->Owner().SetActive(false);
}

void Match3HUD::CancelBattleItem()
{
    if (!m_selectedItem) return;
    m_dd->SetVariable("battle_item_selected", false);
    m_selectedItem->Deselect();
    m_selectedItem = nullptr;
}

BattleActors Match3HUD::FindItemTargets(const ActorSpecial::Effect& effect, BattleActor& tapped) const
{
    const M3Game& game = *M3Game::Instance();
    BattleActors targets;
    switch (effect.m_target) {
    case Target::Enemy:
    // For an item, Self is the hero who was tapped.
    case Target::Self: return {&tapped};
    case Target::EnemyAndAdjacent: return game.GetSpecialTargets(tapped, effect, {}, game.GetActiveEnemies(), &tapped);
    case Target::AllEnemies:
    case Target::AllAllies:
        // Reads back the markers set by BattleItemClicked, so its choice between the living and
        // the dead holds here too.
        for (const Ref<BattleItemTarget>& mark : m_targetWidgets)
            if (mark->Owner().IsActiveSelf()) targets.push_back(mark->Target());
        return targets;
    case Target::SelfAndAdjacent: { // the dead too
        targets.emplace_back(&tapped);
        const auto shows = [&](const Ref<PlayerHeroWidget>& portrait) { return portrait->BattleActor().Get() == &tapped; };
        const auto own = std::ranges::find_if(m_playerHeroWidgets, shows);
        // Neighbours are those in the row of portraits; the first hero has only a right one, the
        // last only a left one. Portraits without a hero are passed over.
        if (own != m_playerHeroWidgets.begin() && own[-1]->Hero()) targets.push_back(own[-1]->BattleActor());
        if (own + 1 < m_playerHeroWidgets.end() && own[1]->Hero()) targets.push_back(own[1]->BattleActor());
        return targets;
    }
    default: Debug::LogError(fmt::format("Unhandled target for items: {}", engine::EnumText(effect.m_target)), this); return targets;
    }
}

// Uses the selected item on the tapped actor. The selection ends in any case, but the item is only
// consumed if at least one effect found a target.
void Match3HUD::BattleItemTargetClicked(BattleActor& actor)
{
    if (!m_selectedItem) return;
    BattleItemWidget& widget = *m_selectedItem;
    const BattleItemParams::BattleItemDefinition& item = *widget.Item();
    SpecialEffects effects;
    SpecialTargets targets;
    bool reachesAnybody = false;
    for (const ActorSpecial::Effect& effect : item.m_effects) {
        // Effects and targets are filled in step: the targets at an index belong to the effect at
        // the same index.
        effects.push_back(std::make_shared<ActorSpecial::Effect>(effect));
        targets.push_back(FindItemTargets(effect, actor));
        reachesAnybody |= !targets.back().empty();
    }
    if (reachesAnybody) {
        LastItemViewportPos = Vector2(widget.GetTransform().Position()) / engine::Picture::Instance().Size();
        M3Game& game = *M3Game::Instance();
        // Started on the game, not on this screen. Both lists are moved away here, so whether
        // anybody is reached had to be settled before.
        game.StartTask(game.DoStandaloneSpecialEffect(eHitType::BATTLE_ITEM, std::move(targets), std::move(effects), item.m_visual, true));
        widget.Consume();
    }
    CancelBattleItem();
}
