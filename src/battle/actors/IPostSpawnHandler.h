#pragma once

class Actor;
class ActorSpawnPoint;

// Is told when an actor has come into being: first those on its spawn point and below, then those on the actor and below.
class IPostSpawnHandler {
public:
    virtual void OnSpawn(Actor& spawnedActor, ActorSpawnPoint* spawnPoint) = 0; // none for one that was placed in the scene

protected:
    ~IPostSpawnHandler() = default;
};
