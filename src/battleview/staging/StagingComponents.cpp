// Small components of stages and of those who appear there.
#include "app/GameManager.h"
#include "battle/actors/Actor.h"
#include "battle/actors/ActorBehaviour.h"
#include "battle/actors/ActorController.h"
#include "battle/actors/IPostSpawnHandler.h"
#include "battle/rules/M3Game.h"
#include "engine/core/Describe.h"
#include "engine/core/Utf8.h"
#include "engine/core/World.h"
#include "engine/motion/Animator.h"
#include "engine/picture/Camera.h"
#include "foundation/scene/SceneObjectUtils.h"
#include "ui/widgets/SimpleStateMachine.h"

using engine::Describe, engine::Quaternion, engine::Ref, engine::Vector3, engine::World;

// In a state of an animator: <SetRandomIntOnEnter parameter="variant" range="3"/> chooses 0, 1 or 2.
class SetRandomIntOnEnter : public engine::AnimatorBehaviour {
    void OnEnter(engine::Animator& animator) override
    {
        animator.SetInteger(m_targetVariable, World::Current().GetRandom().Range(0, m_range));
    }
    std::string m_targetVariable;
    int m_range = 0;
    static const bool g_described;
};
const bool SetRandomIntOnEnter::g_described = Describe<SetRandomIntOnEnter>("SetRandomIntOnEnter")
                                                  .Set<&SetRandomIntOnEnter::m_targetVariable>("parameter")
                                                  .Set<&SetRandomIntOnEnter::m_range>("range");

// Whoever appears here is directed by a copy of this template.
class SetSpawnedActorBehaviourFsm : public engine::Component, public IPostSpawnHandler {
    void OnSpawn(Actor& actor, ActorSpawnPoint*) override
    {
        if (!m_behaviourTemplate) return;
        engine::SceneObject& copy = World::Current().InstantiateAsleep(m_behaviourTemplate->Owner());
        copy.Get<ActorBehaviour>()->Init(actor, m_behaviourTemplate->Name());
        copy.SetActive(true);
    }
    Ref<ActorBehaviour> m_behaviourTemplate;
    static const bool g_described;
};
const bool SetSpawnedActorBehaviourFsm::g_described = Describe<SetSpawnedActorBehaviourFsm>("SetSpawnedActorBehaviourFsm")
                                                          .Set<&SetSpawnedActorBehaviourFsm::m_behaviourTemplate>("behaviour");

class SetSpawnedActorInactive : public engine::Component, public IPostSpawnHandler {
    void OnSpawn(Actor& actor, ActorSpawnPoint*) override { actor.Owner().SetActive(false); }
    static const bool g_described;
};
const bool SetSpawnedActorInactive::g_described = Describe<SetSpawnedActorInactive>("SetSpawnedActorInactive");

// Shows what belongs to the stage's layout: <SetStateByMissionLayout default="open"> <map from="rear" to="chase"/> </SetStateByMissionLayout>
// Without an entry for it, it is a child with the layout's name, or with which that begins.
class SetStateByMissionLayout : public engine::Component {
public:
    struct StateMapping {
        std::string m_source, m_target;
        static const bool g_described;
    };

private:
    void Start() override { StartTask(Subscribe()); }
    engine::Task Subscribe()
    {
        co_await engine::Until([] { return bool(M3Game::Instance()); });
        M3Game::Instance()->m_initStageEvents.Add(this, &SetStateByMissionLayout::SetLayout);
    }
    void SetLayout(std::string layout) { Get<ZT::SimpleStateMachine>()->SetState(StateFor(layout)); }
    std::string StateFor(const std::string& layout) const
    {
        for (const bool isWhole : {true, false})
            for (const StateMapping& mapping : m_mappings)
                if (Fits(mapping.m_source, layout, isWhole)) return mapping.m_target;
        for (const bool isWhole : {true, false})
            for (const auto& child : Owner().Children())
                if (Fits(child->Name(), layout, isWhole)) return child->Name();
        return m_default;
    }
    static bool Fits(const std::string& name, const std::string& layout, bool isWhole) // whatever the case
    {
        const std::string small = engine::LowerCase(name), smallLayout = engine::LowerCase(layout);
        return isWhole ? small == smallLayout : smallLayout.starts_with(small);
    }
    std::vector<StateMapping> m_mappings;
    std::string m_default;
    static const bool g_described;
};
const bool SetStateByMissionLayout::StateMapping::g_described =
    Describe<StateMapping>("SetStateByMissionLayout.StateMapping").Set<&StateMapping::m_source>("from").Set<&StateMapping::m_target>("to");
const bool SetStateByMissionLayout::g_described = Describe<SetStateByMissionLayout>("SetStateByMissionLayout")
                                                      .Set<&SetStateByMissionLayout::m_mappings>("map")
                                                      .Set<&SetStateByMissionLayout::m_default>("default");

class ParentUnderMainCamera : public engine::Component {
    void Start() override { StartTask(Move()); }
    engine::Task Move()
    {
        co_await engine::Until([] { return !GameManager::Instance() || !GameManager::Instance()->IsLoading(); });
        co_await engine::Until([] { return bool(engine::Camera::Main()); });
        ZT::SceneObjectUtils::ParentUnderAtIdentity(engine::Camera::Main()->Owner(), Owner());
    }
    static const bool g_described;
};
const bool ParentUnderMainCamera::g_described = Describe<ParentUnderMainCamera>("ParentUnderMainCamera");

// For an actor that stands in the scene from the start.
class InitActor : public engine::Component {
    void Start() override { ActorController::Instance()->InitActor(*Get<Actor>(), nullptr, m_actorId, m_actorType); }
    std::string m_actorId;
    eActorType m_actorType = eActorType::ENEMY;
    static const bool g_described;
};
const bool InitActor::g_described = Describe<InitActor>("InitActor").Set<&InitActor::m_actorId>("id").Set<&InitActor::m_actorType>("type");

// Stays upright, and shows whoever looks its back: pictures are seen from there.
class FaceMainCamera : public engine::Component {
    void LateUpdate() override
    {
        const auto camera = engine::Camera::Main();
        if (!camera) return;
        Vector3 way = GetTransform().Position() - camera->GetTransform().Position();
        way.y = 0;
        if (way != Vector3()) GetTransform().SetRotation(Quaternion::LookRotation(way));
    }
    static const bool g_described;
};
const bool FaceMainCamera::g_described = Describe<FaceMainCamera>("FaceMainCamera");
