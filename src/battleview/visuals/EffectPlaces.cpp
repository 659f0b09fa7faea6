#include "battleview/visuals/EffectPlaces.h"
#include "battle/actors/Actor.h"
#include "battle/actors/AttackVisualNode.h"
#include "battle/actors/BattleActor.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Picture.h"
#include "mission/hud/Match3HUD.h"

namespace AttackVisuals::EffectPlaces {

using engine::Camera;
using engine::Ref;
using engine::Vector2;
using engine::Vector3;

Ref<engine::SceneObject> OnHud()
{
    const auto hud = Match3HUD::Loaded();
    return hud && hud->Owner().ChildCount() > 0 ? &hud->Owner().Child(0) : nullptr;
}

Ref<engine::Transform> ShownBy(BattleActor& actor)
{
    if (actor.ActorType() == eActorType::ENEMY) return &actor.GetTransform();
    const auto hud = Match3HUD::Loaded();
    return hud ? hud->GetCardWidgetTransform(actor) : Ref<engine::Transform>();
}

static Vector2 ViewportOf(BattleActor* actor, bool isSource)
{
    if (!actor) {
        const auto hud = Match3HUD::Loaded();
        return hud ? hud->LastItemViewportPos : Vector2();
    }
    if (actor->ActorType() != eActorType::ENEMY) {
        const auto portrait = ShownBy(*actor);
        return portrait ? Vector2(portrait->Position()) / engine::Picture::Instance().Size() : Vector2();
    }
    const Ref<Camera> camera = Camera::Main();
    if (!camera) return {};
    if (isSource)
        if (const auto muzzle = actor->GetAttackVisualNode("projectile_source"))
            return Vector2(camera->WorldToViewport(muzzle->GetTransform().Position()));
    return Vector2(actor->GetActor()->GetViewportBounds(*camera).m_centre);
}

Vector2 ViewportSource(BattleActor* actor) { return ViewportOf(actor, true); }
Vector2 ViewportTarget(BattleActor* actor) { return ViewportOf(actor, false); }
Vector3 ToScreen(Vector2 viewport) { return viewport * engine::Picture::Instance().Size(); }

float AngleOf(Vector2 way)
{
    constexpr float DEGREES = 57.29578f;
    return std::atan2(-way.x, way.y) * DEGREES;
}

void Span(engine::Transform& node, const engine::Transform* parent, Vector2 way, float scale)
{
    constexpr float HEIGHT = 1080;
    node.SetEulerAngles({0, 0, AngleOf(way)});
    const float length = way.Length() * scale / HEIGHT;
    const Vector3 above = parent ? parent->LossyScale() : Vector3(1, 1, 1);
    node.SetLocalScale({length / above.x, length / above.y, length / above.z});
}

}
