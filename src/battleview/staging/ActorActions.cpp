// What graphs do with single actors. An actor is named by its id; without one it is the actor that the graph stands on.
#include "battle/actors/Actor.h"
#include "battle/actors/ActorController.h"
#include "battle/actors/EnemyActor.h"
#include "battle/actors/PlayerHeroActor.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "engine/graph/Graph.h"
#include "engine/graph/GraphAction.h"
#include "engine/motion/Animator.h"
#include "engine/motion/Spline.h"
#include "engine/picture/Camera.h"
#include "foundation/maths/CurveUtils.h"
#include "foundation/scene/AnimationHelper.h"

using engine::Describe, engine::GraphAction, engine::GraphEvent, engine::Ref, engine::SceneObject, engine::Transform, engine::Vector3;
using engine::World;

// An empty id looks upwards from the owner and needs no controller. With an id but no controller
// the result is null, which callers have to expect.
static Ref<Actor> FindActor(const std::string& id, const SceneObject& owner)
{
    const auto actors = ActorController::Instance();
    if (id.empty()) return owner.GetAbove<Actor>();
    return actors ? actors->GetActor(id, true) : nullptr;
}

// Without a child it is the actor's own object. Null means that there is no such actor or no such
// child.
static Ref<SceneObject> FindActorObject(const std::string& id, const std::string& child, const SceneObject& owner)
{
    const Ref<Actor> actor = FindActor(id, owner);
    if (!actor) return {};
    return child.empty() ? &actor->Owner() : actor->Owner().Find(child).Get();
}

namespace Match3 {

// <Match3.ActivateActorChild actor="ENEMY_0" child="Pivot/Spray" active="false"/>
class ActivateActorChild : public GraphAction {
    std::string m_actorId, m_actorChild;
    bool m_activate = true;
    void OnEnter() override
    {
        // If nothing is found the action still finishes, so the graph isn't held up.
        if (const auto object = FindActorObject(m_actorId, m_actorChild, *Owner())) object->SetActive(m_activate);
        Finish();
    }
    static const bool g_described;
};
const bool ActivateActorChild::g_described = Describe<ActivateActorChild>("Match3.ActivateActorChild")
                                                 .Set<&ActivateActorChild::m_actorId>("actor")
                                                 .Set<&ActivateActorChild::m_actorChild>("child")
                                                 .Set<&ActivateActorChild::m_activate>("active");

// From one end to the other.
class ActorFollowSpline : public GraphAction {
    std::string m_actorId, m_actorChild;
    Ref<engine::Spline> m_spline;
    // Has to be above 0, or the end is never reached and the action doesn't finish.
    float m_speed = 1; // units a second
    float m_t = 0;
    Ref<SceneObject> m_object;

    // The object is looked up once and kept for the whole ride. Progress starts at 0 again, so a
    // state that is entered twice repeats the ride, and the object is at the start before the
    // first update.
    void OnEnter() override
    {
        m_object = FindActorObject(m_actorId, m_actorChild, *Owner());
        m_t = 0;
        Place();
    }
    void OnUpdate() override
    {
        // Dividing by the length turns units into a share of the spline: at 5 units a second on a
        // length of 20, a frame of 0.1 seconds adds 0.025, and the ride takes 4 seconds.
        if (m_spline && m_spline->Length() > 0) m_t += m_speed / m_spline->Length() * World::Current().DeltaTime();
        Place();
    }
    void Place()
    {
        // Without an object or a usable spline there is nothing to wait for, so it finishes at
        // once.
        if (!m_object || !m_spline || m_spline->Length() <= 0) return Finish();
        m_object->GetTransform().SetPosition(m_spline->Position(m_t));
        m_object->GetTransform().SetRotation(m_spline->Rotation(m_t));
        // Tested after the move, so the object has been put at the end before the action finishes.
        if (m_t >= 1) Finish();
    }
    static const bool g_described;
};
const bool ActorFollowSpline::g_described = Describe<ActorFollowSpline>("Match3.ActorFollowSpline")
                                                .Set<&ActorFollowSpline::m_actorId>("actor")
                                                .Set<&ActorFollowSpline::m_actorChild>("child")
                                                .Set<&ActorFollowSpline::m_spline>("spline")
                                                .Set<&ActorFollowSpline::m_speed>("speed");

// For as long as the state lasts.
class ActorFollowTransform : public GraphAction {
    std::string m_actorId, m_actorChild;
    Ref<Transform> m_transform;
    Ref<SceneObject> m_object;

    // Looked up once, so an actor that appears later in the state isn't followed up.
    void OnEnter() override { m_object = FindActorObject(m_actorId, m_actorChild, *Owner()); }
    // There is no call to Finish here: the copying goes on with each update. The first copy comes
    // with the first update, not on entering.
    void OnUpdate() override
    {
        if (!m_object || !m_transform) return;
        Transform& place = m_object->GetTransform();
        place.SetPosition(m_transform->Position());
        // Position and rotation are those in the world, but the scale is the local one, so parents
        // of different scale make the two differ in size.
        place.SetLocalScale(m_transform->LocalScale());
        place.SetRotation(m_transform->Rotation());
    }
    static const bool g_described;
};
const bool ActorFollowTransform::g_described = Describe<ActorFollowTransform>("Match3.ActorFollowTransform")
                                                   .Set<&ActorFollowTransform::m_actorId>("actor")
                                                   .Set<&ActorFollowTransform::m_actorChild>("child")
                                                   .Set<&ActorFollowTransform::m_transform>("to");

// <Match3.IsActorAlive actor="ENEMY_0" event="ON_ALIVE"/>
class IsActorAlive : public GraphAction {
    std::string m_actorId;
    GraphEvent m_isAliveEvent;
    void OnEnter() override
    {
        const Ref<Actor> actor = FindActor(m_actorId, *Owner());
        // Finished before the event goes out, because the event may take the graph to another
        // state. A dead or missing actor sends nothing, and the graph just goes on.
        Finish();
        if (actor && actor->Health->IsAlive()) SendEvent(m_isAliveEvent);
    }
    static const bool g_described;
};
const bool IsActorAlive::g_described =
    Describe<IsActorAlive>("Match3.IsActorAlive").Set<&IsActorAlive::m_actorId>("actor").Set<&IsActorAlive::m_isAliveEvent>("event");

// One who will rise again isn't dead.
class IsActorDead : public GraphAction {
    std::string m_actorId;
    GraphEvent m_isDeadEvent;
    bool m_everyFrame = false;

    void OnEnter() override
    {
        // A single test finishes first, as the event may lead out of the state. With m_everyFrame
        // it stays open, and the event is sent again with each update for as long as the actor is
        // dead and the state lasts.
        if (!m_everyFrame) Finish();
        Test();
    }
    void OnUpdate() override { Test(); }
    void Test()
    {
        const Ref<Actor> actor = FindActor(m_actorId, *Owner());
        // An actor that can't be found doesn't count as dead.
        if (!actor || actor->Health->IsAlive()) return;
        const auto fighter = actor->Get<BattleActor>();
        // The pending buff holds the event back. Once it is gone and the actor still isn't alive,
        // a test on every frame sends the event after all. An actor that is no BattleActor has no
        // buffs to ask for and counts as dead right away.
        if (!fighter || !fighter->Buffs().HasBuff(eActorBuffType::ResurrectPending)) SendEvent(m_isDeadEvent);
    }
    static const bool g_described;
};
const bool IsActorDead::g_described = Describe<IsActorDead>("Match3.IsActorDead")
                                          .Set<&IsActorDead::m_actorId>("actor")
                                          .Set<&IsActorDead::m_isDeadEvent>("event")
                                          .Set<&IsActorDead::m_everyFrame>("every_frame");

// <Match3.SendMessageToActorFsms type="PLAYER" event="ON_DRIVE"/>, to the graphs that move them
class SendMessageToActorFsms : public GraphAction {
    eActorType m_actorType = eActorType::ENEMY;
    std::string m_eventName;
    void OnEnter() override
    {
        // Reaches the actors of one type that exist at this moment; one without a control graph is
        // passed over. It needs an ActorController in the scene.
        for (const auto& actor : ActorController::Instance()->GetActors(m_actorType))
            if (actor && actor->ControlFSM) actor->ControlFSM->SendEvent(m_eventName);
        Finish();
    }
    static const bool g_described;
};
const bool SendMessageToActorFsms::g_described = Describe<SendMessageToActorFsms>("Match3.SendMessageToActorFsms")
                                                     .Set<&SendMessageToActorFsms::m_actorType>("type")
                                                     .Set<&SendMessageToActorFsms::m_eventName>("event");

class SetActivateHeroCharacterTypes : public GraphAction {
    PlayerHeroActor::eCharacterType m_type = PlayerHeroActor::eCharacterType::VEHICLE;
    void OnEnter() override
    {
        // Switches the heroes that are there now. Players that aren't a PlayerHeroActor are passed
        // over, and a hero who joins later isn't changed by this.
        for (const auto& actor : ActorController::Instance()->GetActors(eActorType::PLAYER))
            if (const auto hero = actor ? actor->Get<PlayerHeroActor>() : nullptr) hero->SetActivateCharacterType(m_type);
        Finish();
    }
    static const bool g_described;
};
const bool SetActivateHeroCharacterTypes::g_described =
    Describe<SetActivateHeroCharacterTypes>("Match3.SetActivateHeroCharacterTypes").Set<&SetActivateHeroCharacterTypes::m_type>("type");

// An enemy that is beaten swerves off the road, to the side on which nobody drives, and stays behind.
class BikeDeathSequence : public GraphAction {
    // ROADSIDE is a place on the x axis of the world, not a distance from the enemy; DISTANCE is
    // added to where it then stands.
    static constexpr float MIDDLE_COLUMN = 3, ROADSIDE = 7, DISTANCE = 150;
    Ref<engine::Animator> m_animator;
    float m_waitTime = 0.25f, m_horizontalMoveTime = 1, m_depthMoveTime = 1; // seconds

    void OnEnter() override
    {
        // The graph has to stand on or below an actor that has an enemy on or below it.
        const auto enemy = Owner()->GetAbove<Actor>()->GetBelow<EnemyActor>(true);
        // Without a position on the board no side can be chosen, so the enemy stays where it is.
        if (!enemy->HasPosition()) return Finish();
        // Columns above 3 go to negative x: an average of 4 gives dead_left and x = -7, while
        // exactly 3 gives dead_right and x = 7.
        const bool isLeft = enemy->M3Position().AverageColumn() > MIDDLE_COLUMN;
        if (m_animator) m_animator->SetTrigger(isLeft ? "dead_left" : "dead_right");
        // The action stays open while the task runs; Leave finishes it at its end.
        GetGraph().StartTask(Leave(enemy, isLeft ? -ROADSIDE : ROADSIDE));
    }
    engine::Task Leave(Ref<EnemyActor> enemy, float roadside)
    {
        // Taken before the wait, so the move starts from here even if something has shifted the
        // enemy meanwhile. Height and depth stay the same on the way to the side.
        const Vector3 from = enemy->GetActor()->GetTransform().Position(), side(roadside, from.y, from.z);
        co_await engine::Seconds(double(m_waitTime));
        co_await Move(enemy, from, side, m_horizontalMoveTime, &CurveUtils::SineIn);
        const auto camera = engine::Camera::Main();
        // Asked after the move sideways, since the camera may have turned by then. The enemy
        // leaves in the direction in which the camera looks along z; without a camera that is
        // towards positive z.
        const float away = camera && camera->GetTransform().Forward().z < 0 ? -DISTANCE : DISTANCE;
        co_await Move(enemy, side, side + Vector3(0, 0, away), m_depthMoveTime, [](float t) { return t; });
        Finish();
    }
    // Moves the whole actor, not just the enemy below it. The arguments come by value, as the task
    // has to keep them over many frames.
    engine::Task Move(Ref<EnemyActor> enemy, Vector3 from, Vector3 to, float duration, float (*ease)(float))
    {
        // The enemy is tested before each step, because it may be gone after the wait for the next
        // frame; the move then ends early and Leave goes on.
        for (float t = 0; t < 1 && enemy;) {
            // The limit of 1 makes the last step land exactly on the goal: with a duration of 1
            // and frames of 0.4 seconds, t goes 0.4, 0.8, 1. A duration of 0 takes a single step.
            t = duration > 0 ? std::min(t + World::Current().DeltaTime() / duration, 1.f) : 1;
            enemy->GetActor()->GetTransform().SetPosition(Lerp(from, to, ease(t)));
            co_await engine::NextFrame();
        }
    }
    static const bool g_described;
};
const bool BikeDeathSequence::g_described = Describe<BikeDeathSequence>("Match3.BikeDeathSequence")
                                                .Set<&BikeDeathSequence::m_animator>("animator")
                                                .Set<&BikeDeathSequence::m_waitTime>("delay")
                                                .Set<&BikeDeathSequence::m_horizontalMoveTime>("sideways")
                                                .Set<&BikeDeathSequence::m_depthMoveTime>("away");

}

// <SampleAnimationAtTime clip="Gate/open" at="1"/>
class SampleAnimationAtTime : public GraphAction {
    // Unless the data names another object, it is the one that the graph stands on.
    Ref<SceneObject> m_gameObject = Owner();
    std::string m_animName;
    float m_time = 0; // from 0 to 1
    void OnEnter() override
    {
        // Adds the helper if the object has none, so the object needs no preparation; the helper
        // stays on it afterwards.
        if (m_gameObject) m_gameObject->GetOrAdd<ZT::AnimationHelper>().SampleClip(m_animName, m_time, true);
        Finish();
    }
    static const bool g_described;
};
const bool SampleAnimationAtTime::g_described = Describe<SampleAnimationAtTime>("SampleAnimationAtTime")
                                                    .Set<&SampleAnimationAtTime::m_gameObject>("object")
                                                    .Set<&SampleAnimationAtTime::m_animName>("clip")
                                                    .Set<&SampleAnimationAtTime::m_time>("at");
