// What makes a car look and sound as if it drove, and what graphs do with its drifting.
#include "battle/actors/Actor.h"
#include "battle/actors/ActorController.h"
#include "battle/actors/PlayerHeroActor.h"
#include "battleview/road/RoadController.h"
#include "battleview/road/RoadVehicleIdleMovement.h"
#include "engine/core/Describe.h"
#include "engine/graph/GraphAction.h"
#include "engine/sound/AudioClip.h"
#include "engine/sound/AudioSource.h"
#include "foundation/Debug.h"
#include "foundation/maths/MathUtils.h"
#include "foundation/scene/SceneObjectUtils.h"
#include "sound/SoundManager2D.h"

using engine::Describe, engine::Quaternion, engine::Ref, engine::World;

// On a spawn point or a car: how far the car may drift.
class SetVehicleIdleMovementLimits : public engine::Component, public IPostSpawnHandler {
    float m_minX = -0.3f, m_maxX = 0.3f, m_minZ = -1, m_maxZ = 1;

    void OnSpawn(Actor& actor, ActorSpawnPoint*) override
    {
        Ref<RoadVehicleIdleMovement> movement = actor.GetBelow<RoadVehicleIdleMovement>(true);
        const auto hero = actor.Get<PlayerHeroActor>();
        if (!movement && hero) movement = &hero->VehicleRoot()->Add<RoadVehicleIdleMovement>();
        if (!movement) return;
        movement->m_minX = m_minX;
        movement->m_maxX = m_maxX;
        movement->m_minZ = m_minZ;
        movement->m_maxZ = m_maxZ;
    }
    static const bool g_described;
};
const bool SetVehicleIdleMovementLimits::g_described = Describe<SetVehicleIdleMovementLimits>("SetVehicleIdleMovementLimits")
                                                           .Set<&SetVehicleIdleMovementLimits::m_minX>("min_x")
                                                           .Set<&SetVehicleIdleMovementLimits::m_maxX>("max_x")
                                                           .Set<&SetVehicleIdleMovementLimits::m_minZ>("min_z")
                                                           .Set<&SetVehicleIdleMovementLimits::m_maxZ>("max_z");

// Turns with the road, slower the larger it is.
class VehicleWheel : public engine::Component {
    static constexpr float DEGREES = 3;
    float m_speedScale = 1;

    void Start() override
    {
        const float height = ZT::SceneObjectUtils::GetMeshBounds(Owner()).m_extents.y * 2;
        if (height != 0) {
            m_speedScale = 1 / height;
        } else {
            Debug::LogError("Failed to get wheel radius for " + Name());
            SetEnabled(false);
        }
    }
    void Update() override
    {
        const auto road = RoadController::Instance();
        if (!road) return;
        const float degrees = road->m_speed * DEGREES * m_speedScale * World::Current().DeltaTime();
        GetTransform().SetLocalRotation((GetTransform().LocalRotation() * Quaternion::Euler({degrees, 0, 0})).Normalised());
    }
    static const bool g_described;
};
const bool VehicleWheel::g_described = Describe<VehicleWheel>("VehicleWheel");

// An engine that always gathers speed: it changes up, and then on and on between its last two gears. The clip is that of the source beside it.
class FakeEngine : public engine::Component {
public:
    const Ref<engine::AudioSource>& GetAudioSource() const { return m_source; } // that plays

private:
    static constexpr float GEAR_TIME = 10;
    Ref<engine::AudioSource> m_source;
    std::shared_ptr<engine::AudioClip> m_clip;

    void Awake() override
    {
        const auto source = Get<engine::AudioSource>();
        if (!source) return;
        source->Stop();
        source->SetLooping(false);
        m_clip = source->Clip();
    }
    void Start() override { StartTask(Drive()); }
    void OnDisable() override
    {
        if (m_source) m_source->Stop();
        m_source = {};
        StopTasks();
    }
    engine::Task Drive()
    {
        const auto sounds = SoundManager2D::Instance();
        m_source = sounds ? sounds->PlaySound(m_clip, "engine") : nullptr;
        if (m_source) m_source->SetLooping(true);
        co_await Gear(0.95f, 1.1f);
        while (m_source) {
            co_await Gear(1.05f, 1.2f);
            co_await Gear(1.15f, 1.3f);
        }
    }
    engine::Task Gear(float start, float target)
    {
        for (float pitch = start; pitch < target && m_source;) {
            m_source->SetPitch(pitch);
            co_await engine::NextFrame();
            pitch += (target - start) / GEAR_TIME * World::Current().DeltaTime();
        }
    }
    static const bool g_described;
};
const bool FakeEngine::g_described = Describe<FakeEngine>("FakeEngine");

namespace Match3 {

// <Match3.AddVehicleIdleBehaviour/>, for the heroes' cars
class AddVehicleIdleBehaviour : public engine::GraphAction {
    void OnEnter() override
    {
        for (const auto& actor : ActorController::Instance()->GetActors(eActorType::PLAYER))
            if (const auto hero = actor->Get<PlayerHeroActor>()) hero->VehicleRoot()->GetOrAdd<RoadVehicleIdleMovement>().SetEnabled(true);
        Finish();
    }
    static const bool g_described;
};
const bool AddVehicleIdleBehaviour::g_described = Describe<AddVehicleIdleBehaviour>("Match3.AddVehicleIdleBehaviour");

// <Match3.StopVehicleIdleBehaviour type="ENEMY" centre_time="1"/>
class StopVehicleIdleBehaviour : public engine::GraphAction {
    eActorType m_actorType = eActorType::PLAYER;
    float m_centreTime = 2;

    void OnEnter() override
    {
        for (const auto& actor : ActorController::Instance()->GetActors(m_actorType))
            if (const auto movement = actor->GetBelow<RoadVehicleIdleMovement>()) movement->Stop(m_centreTime);
        Finish();
    }
    static const bool g_described;
};
const bool StopVehicleIdleBehaviour::g_described = Describe<StopVehicleIdleBehaviour>("Match3.StopVehicleIdleBehaviour")
                                                       .Set<&StopVehicleIdleBehaviour::m_actorType>("type")
                                                       .Set<&StopVehicleIdleBehaviour::m_centreTime>("centre_time");

}
