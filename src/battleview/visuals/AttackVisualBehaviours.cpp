// What attack effects are put together from, beside timelines. Most work on one actor: the one that it fires from, the one where it lands, or
// its owner when it lands on all at once.
#include "battle/actors/Actor.h"
#include "battle/actors/AttackVisualNode.h"
#include "battle/actors/BattleActor.h"
#include "battleview/visuals/EffectPlaces.h"
#include "battleview/visuals/IAttackVisualBehaviour.h"
#include "engine/core/Describe.h"
#include "engine/motion/ClipPlayer.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Picture.h"
#include "foundation/Debug.h"
#include "gamedata/heroes/HeroDefinition.h"
#include "mission/hud/Match3HUD.h"
#include "player/roster/RosterHero.h"
#include "ui/dd/Variables.h"

namespace AttackVisuals {

using engine::Describe;
using engine::Ref;
using engine::SceneObject;
using engine::Vector2;
using engine::Vector3;

class OnOneActor : public engine::Component, public IAttackVisualBehaviour {
public:
    void PlayFire(BattleActor* owner, const BattleActors&) override { Play(owner); }
    void PlayLand(BattleActor*, BattleActor& target) override { Play(&target); }
    void PlayLand(BattleActor* owner, const BattleActors&) override { Play(owner); }
    void Stop() override {}

private:
    virtual void Play(BattleActor* actor) = 0;
};

// Follows an actor through the world: after everything has moved, else it would be seen a frame late.
class MoveToTarget : public OnOneActor {
public:
    void LateUpdate() override
    {
        if (m_followed) GetTransform().SetPosition(m_followed->GetTransform().Position());
    }
    void OnDisable() override { m_followed = {}; }

protected:
    void Play(BattleActor* actor) override
    {
        m_followed = actor;
        LateUpdate();
        if (!m_update) m_followed = {};
    }

private:
    bool m_update = true; // goes on following
    Ref<BattleActor> m_followed;
    static const bool g_described;
};
const bool MoveToTarget::g_described = Describe<MoveToTarget>("AttackVisuals.MoveToTarget").Set<&MoveToTarget::m_update>("update");

class MoveToAttackOwnerTarget : public MoveToTarget {
    void PlayLand(BattleActor* owner, BattleActor&) override { Play(owner); }
    void Stop() override { GetTransform().SetLocalPosition({}); }
    static const bool g_described;
};
const bool MoveToAttackOwnerTarget::g_described = Describe<MoveToAttackOwnerTarget>("AttackVisuals.MoveToAttackOwnerTarget");

// Moves the effect below something else for as long as it plays. Its place in the parent stays.
class ParentUnder : public OnOneActor {
public:
    void Stop() override
    {
        if (m_oldTransform) Owner().SetParent(m_oldTransform, false);
        m_oldTransform = {};
    }

protected:
    void Play(BattleActor* actor) override
    {
        m_oldTransform = Owner().Parent();
        if (const Ref<SceneObject> parent = FindParent(actor)) Owner().SetParent(parent, false);
    }

private:
    virtual Ref<SceneObject> FindParent(BattleActor* actor) = 0;
    Ref<SceneObject> m_oldTransform;
};

class ParentUnderGameHUD : public ParentUnder {
    void Play(BattleActor* actor) override
    {
        m_oldScale = GetTransform().LocalScale();
        ParentUnder::Play(actor);
        Owner().SetSiblingIndex(1); // numbers and words stay over it
    }
    void Stop() override
    {
        ParentUnder::Stop();
        GetTransform().SetLocalScale(m_oldScale);
    }
    Ref<SceneObject> FindParent(BattleActor*) override { return EffectPlaces::OnHud(); }
    Vector3 m_oldScale{1, 1, 1};
    static const bool g_described;
};
const bool ParentUnderGameHUD::g_described = Describe<ParentUnderGameHUD>("AttackVisuals.ParentUnderGameHUD");

class ParentUnderTarget : public ParentUnder {
    Ref<SceneObject> FindParent(BattleActor* actor) override
    {
        const auto shown = actor ? EffectPlaces::ShownBy(*actor) : Ref<engine::Transform>();
        return shown ? &shown->Owner() : nullptr;
    }
    static const bool g_described;
};
const bool ParentUnderTarget::g_described = Describe<ParentUnderTarget>("AttackVisuals.ParentUnderTarget");

class ParentUnderVisualNode : public ParentUnder {
    Ref<SceneObject> FindParent(BattleActor* actor) override
    {
        const auto node = actor ? actor->GetAttackVisualNode(m_nodeId) : Ref<AttackVisualNode>();
        if (!node) return {};
        return m_child.empty() ? Ref<SceneObject>(&node->Owner()) : node->Owner().Find(m_child);
    }
    std::string m_nodeId, m_child; // a child of the node when it is named
    static const bool g_described;
};
const bool ParentUnderVisualNode::g_described = Describe<ParentUnderVisualNode>("AttackVisuals.ParentUnderVisualNode")
                                                    .Set<&ParentUnderVisualNode::m_nodeId>("node")
                                                    .Set<&ParentUnderVisualNode::m_child>("child");

// Moves a part of the actor's own model.
class PlayNodeAnimation : public OnOneActor {
    void Play(BattleActor* actor) override
    {
        if (!actor) return;
        const auto& clip = actor->VisualType() == eActorVisual::ENEMY_VEHICLE ? m_carClip : m_characterClip;
        const auto node = clip ? actor->GetAttackVisualNode(m_nodeId) : Ref<AttackVisualNode>();
        if (!node) return;
        const auto player = node->Get<engine::ClipPlayer>();
        if (!player)
            return Debug::LogErrorFormat("Failed to find Animation on {} for clip {} on node {}", actor->Name(), clip->Name(), m_nodeId);
        player->SetDefaultClip(clip);
        player->Stop();
        player->SetPlaysAutomatically(true);
        player->SetEnabled(true);
        player->Play();
    }
    std::string m_nodeId;
    std::shared_ptr<engine::Clip> m_carClip, m_characterClip;
    static const bool g_described;
};
const bool PlayNodeAnimation::g_described = Describe<PlayNodeAnimation>("AttackVisuals.PlayNodeAnimation")
                                                .Set<&PlayNodeAnimation::m_nodeId>("node")
                                                .Set<&PlayNodeAnimation::m_carClip>("car_clip")
                                                .Set<&PlayNodeAnimation::m_characterClip>("character_clip");

// Lays a streak on the screen from the attacker to its target: what is 1080 units high in content spans the way.
class RotateScaleOwnerToTarget : public engine::Component, public IAttackVisualBehaviour {
    void PlayFire(BattleActor*, const BattleActors&) override {}
    void PlayLand(BattleActor* owner, BattleActor& target) override
    {
        engine::Transform& way = m_transform ? *m_transform : GetTransform();
        const Vector3 from = EffectPlaces::ToScreen(EffectPlaces::ViewportSource(owner));
        const Vector2 distance(EffectPlaces::OnScreen(&target) - from);
        way.SetPosition(from);
        EffectPlaces::Span(way, way.ParentTransform(), distance);
        for (const auto& node : m_keepUnrotated) node->SetLocalEulerAngles({0, 0, -EffectPlaces::AngleOf(distance)});
    }
    void PlayLand(BattleActor*, const BattleActors&) override {}
    void Stop() override {}
    Ref<engine::Transform> m_transform; // else its own
    std::vector<Ref<engine::Transform>> m_keepUnrotated;
    static const bool g_described;
};
const bool RotateScaleOwnerToTarget::g_described = Describe<RotateScaleOwnerToTarget>("AttackVisuals.RotateScaleOwnerToTarget")
                                                       .Set<&RotateScaleOwnerToTarget::m_transform>("way")
                                                       .Set<&RotateScaleOwnerToTarget::m_keepUnrotated>("keep_upright");

}

using AttackVisuals::IAttackVisualBehaviour;
using engine::Describe;

// Leaves only the portraits light that the attack is for.
class DarkenHeroArea : public engine::Component, public IAttackVisualBehaviour {
    void PlayFire(BattleActor*, const BattleActors& targets) override { Darken(targets); }
    void PlayLand(BattleActor*, BattleActor& target) override { Darken({&target}); }
    void PlayLand(BattleActor*, const BattleActors& targets) override { Darken(targets); }
    void Stop() override {}
    static void Darken(const BattleActors& targets)
    {
        if (const auto hud = Match3HUD::Loaded()) hud->DarkenHeroes(targets);
    }
    static const bool g_described;
};
const bool DarkenHeroArea::g_described = Describe<DarkenHeroArea>("DarkenHeroArea");

// The effect says itself what it is called.
class SkipHudSpecialName : public AttackVisuals::OnOneActor {
    void Play(BattleActor*) override
    {
        if (const auto hud = Match3HUD::Loaded()) hud->SkipNextSpecialName();
    }
    static const bool g_described;
};
const bool SkipHudSpecialName::g_described = Describe<SkipHudSpecialName>("SkipHudSpecialName");

// Tells the effect's own dictionary who attacks, and by what special.
class PopulateVariablesFromOwner : public engine::Component, public IAttackVisualBehaviour {
    void PlayFire(BattleActor* owner, const BattleActors&) override { Populate(owner); }
    void PlayLand(BattleActor* owner, BattleActor&) override { Populate(owner); }
    void PlayLand(BattleActor* owner, const BattleActors&) override { Populate(owner); }
    void Stop() override {}
    void Populate(const BattleActor* owner) const
    {
        const auto dictionary = Get<ZT::Variables>();
        if (!owner || !dictionary) return;
        const BattleActorData& data = *owner->Data();
        const auto* hero = dynamic_cast<const BattleHeroData*>(&data);
        const auto* enemy = dynamic_cast<const BattleEnemyData*>(&data);
        dictionary->SetVariable("color", owner->Color());
        dictionary->SetVariable("name", data.SpecialName);
        dictionary->SetVariable("avatar", enemy ? enemy->EnemyDef->m_image : data.GetDefId());
        dictionary->SetVariable("is_legendary", hero && hero->Hero->GetRarity() == eRarity::Legendary);
    }
    static const bool g_described;
};
const bool PopulateVariablesFromOwner::g_described = Describe<PopulateVariablesFromOwner>("PopulateVariablesFromOwner");
