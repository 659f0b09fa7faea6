#include "battle/actors/ActorController.h"
#include "battle/actors/Actor.h"
#include "battle/actors/ActorBehaviour.h"
#include "battle/actors/ActorHealth.h"
#include "battle/actors/ActorSpawnPoint.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "foundation/Assert.h"
#include "foundation/Debug.h"

using engine::Ref;
using engine::SceneObject;
using engine::World;

void ActorController::Awake()
{
    SceneSingleton::Awake();
    m_spawnPoints = Owner().GetAllBelow<ActorSpawnPoint>(true);
    for (const auto& point : m_spawnPoints) {
        std::string key;
        Ref<SceneObject> object = &point->Owner();
        for (int level = 0; level < 3 && object; ++level, object = object->Parent()) {
            key = object->Name() + (key.empty() ? "" : "_") + key;
            m_spawnpointLookup[key] = point;
        }
    }
}

Ref<ActorSpawnPoint> ActorController::GetSpawnPoint(const std::string& key) const
{
    const auto found = m_spawnpointLookup.find(key);
    if (found != m_spawnpointLookup.end()) return found->second;
    Debug::LogErrorFormat("Failed to find spawn point {}", key);
    return {};
}

void ActorController::GetSpawnPointsOfType(eActorType type, const std::string& groupId, SpawnPoints& list) const
{
    std::ranges::copy_if(m_spawnPoints, std::back_inserter(list),
                         [&](const auto& point) { return point->m_actorType == type && point->m_groupId == groupId; });
}

void ActorController::AddSpawnPointsForType(eActorType type, SpawnPoints& list) const
{
    std::ranges::copy_if(m_spawnPoints, std::back_inserter(list), [&](const auto& point) { return point->m_actorType == type; });
}

Ref<Actor> ActorController::SpawnActor(const std::string& actorId, const std::string& spawnPointKey, const std::string& templatePath)
{
    const auto point = GetSpawnPoint(spawnPointKey.empty() ? actorId : spawnPointKey);
    return point ? SpawnActor(actorId, *point, templatePath) : Ref<Actor>();
}

Ref<Actor> ActorController::SpawnActor(const std::string& actorId, ActorSpawnPoint& spawnPoint, const std::string& templatePath)
{
    const SceneObject* original = World::Current().FindTemplate(templatePath);
    ZT::Assert::TestFormat(original, this, "Couldn't find {}", templatePath);
    if (!original) return {};
    const engine::Transform& place = spawnPoint.GetTransform();
    SceneObject& object = World::Current().Instantiate(*original, place.Position(), place.Rotation(), &Owner());
    object.SetName(fmt::format("{} ({})", object.Name(), actorId));
    const Ref<Actor> actor = object.Get<Actor>();
    ZT::Assert::TestFormat(actor, &object, "No Actor script on actor {}", object.Name());
    if (actor) InitActor(*actor, &spawnPoint, actorId, spawnPoint.m_actorType);
    return actor;
}

static void TellOfSpawn(const SceneObject& root, Actor& actor, ActorSpawnPoint* spawnPoint)
{
    for (const auto& handler : root.GetAllBelow<IPostSpawnHandler>())
        if (handler) handler->OnSpawn(actor, spawnPoint);
}

void ActorController::InitActor(Actor& actor, ActorSpawnPoint* spawnPoint, const std::string& actorId, eActorType actorType)
{
    actor.Init(actorId, actorType);
    m_actors[actorId] = &actor;
    m_actorByType.at(size_t(actorType)).emplace_back(&actor);
    if (spawnPoint) TellOfSpawn(spawnPoint->Owner(), actor, spawnPoint);
    TellOfSpawn(actor.Owner(), actor, spawnPoint);
}

void ActorController::RegisterBehaviour(const std::string& actorId, ActorBehaviour& behaviour) { m_behaviours[actorId] = &behaviour; }

Ref<ActorBehaviour> ActorController::GetActorBehaviour(const std::string& actorId) const
{
    const auto found = m_behaviours.find(actorId);
    return found == m_behaviours.end() ? Ref<ActorBehaviour>() : found->second;
}

Ref<Actor> ActorController::GetActor(const std::string& actorId, bool logIfMissing)
{
    const auto found = m_actors.find(actorId);
    if (found != m_actors.end()) return found->second;
    if (logIfMissing && std::ranges::find(m_actorIdWarnings, actorId) == m_actorIdWarnings.end()) m_actorIdWarnings.push_back(actorId);
    return {};
}

int ActorController::GetNumActorsAlive(eActorType type) const
{
    return int(std::ranges::count_if(GetActors(type), [](const auto& actor) { return actor && actor->Health->IsAlive(); }));
}

bool ActorController::AreAllDead(eActorType type) const { return GetNumActorsAlive(type) == 0; }

void ActorController::DestroyAllActors(eActorType type)
{
    for (const auto& actor : std::exchange(m_actorByType.at(size_t(type)), {})) {
        if (!actor) continue;
        m_actors.erase(actor->ActorId());
        m_behaviours.erase(actor->ActorId());
        World::Current().Destroy(actor->Owner());
    }
}

const bool ActorController::g_described = engine::Describe<ActorController>("ActorController").Order(-30);
