#pragma once
// Spawns a stage's actors at the points below its object, and finds them by id and by type.
#include "battle/BattleEnums.h"
#include "foundation/scene/SceneSingleton.h"
#include <array>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

class Actor;
class ActorBehaviour;
class ActorSpawnPoint;

class ActorController : public ZT::SceneSingleton<ActorController> {
public:
    using Actors = std::vector<engine::Ref<Actor>>;
    using SpawnPoints = std::vector<engine::Ref<ActorSpawnPoint>>;

    // By its name, or with its parent's, or also its grandparent's in front: "4", "front_4", "Enemies_front_4". Without a key by the actor's
    // id. None when there is no such point or template, which is reported.
    engine::Ref<Actor> SpawnActor(const std::string& actorId, const std::string& spawnPointKey, const std::string& templatePath);
    engine::Ref<Actor> SpawnActor(const std::string& actorId, ActorSpawnPoint& spawnPoint, const std::string& templatePath);
    void InitActor(Actor& actor, ActorSpawnPoint* spawnPoint, const std::string& actorId, eActorType actorType);

    engine::Ref<ActorSpawnPoint> GetSpawnPoint(const std::string& key) const;
    void GetSpawnPointsOfType(eActorType type, const std::string& groupId, SpawnPoints& list) const; // in scene order
    void AddSpawnPointsForType(eActorType type, SpawnPoints& list) const;                            // of all groups

    void RegisterBehaviour(const std::string& actorId, ActorBehaviour& behaviour);
    engine::Ref<ActorBehaviour> GetActorBehaviour(const std::string& actorId) const;
    engine::Ref<Actor> GetActor(const std::string& actorId, bool logIfMissing = false);
    const Actors& GetActors(eActorType type) const { return m_actorByType.at(size_t(type)); }
    engine::Ref<Actor> Player() const { return GetActors(eActorType::PLAYER).at(0); }
    bool AreAllDead(eActorType type) const; // also when there are none
    int GetNumActors(eActorType type) const { return int(GetActors(type).size()); }
    int GetNumActorsAlive(eActorType type) const;
    void DestroyAllActors(eActorType type);

    void Awake() override;

private:
    SpawnPoints m_spawnPoints;
    std::unordered_map<std::string, engine::Ref<ActorSpawnPoint>> m_spawnpointLookup;
    std::unordered_map<std::string, engine::Ref<Actor>> m_actors;
    std::unordered_map<std::string, engine::Ref<ActorBehaviour>> m_behaviours;
    std::array<Actors, size_t(eActorType::NUM)> m_actorByType;
    std::vector<std::string> m_actorIdWarnings; // ids that were asked for in vain
    static const bool g_described;
};
