#pragma once
// Where attack effects begin and end on the screen: heroes are their portraits, enemies stand on the road.
#include "battle/around/BattleVisuals.h"
#include "engine/core/Vectors.h"

namespace engine {
class Transform;
}

namespace AttackVisuals::EffectPlaces {

engine::Ref<engine::SceneObject> OnHud();                   // what holds effects that lie on the screen; none without a screen
engine::Ref<engine::Transform> ShownBy(BattleActor& actor); // an enemy itself, or else the portrait
engine::Vector2 ViewportSource(BattleActor* actor);         // from 0 to 1; without an actor where the last battle item was used
engine::Vector2 ViewportTarget(BattleActor* actor);         // the same, but never the muzzle
engine::Vector3 ToScreen(engine::Vector2 viewport);         // in pixels
inline engine::Vector3 OnScreen(BattleActor* actor) { return ToScreen(ViewportTarget(actor)); }
float AngleOf(engine::Vector2 way); // by which something that points up must turn to point there
// Turns and scales something that is 1080 units high so that it reaches as far as a way on the screen, in pixels.
void Span(engine::Transform& node, const engine::Transform* parent, engine::Vector2 way, float scale = 1);

}
