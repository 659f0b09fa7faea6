#pragma once

class ActorSpawnPoint;

// A lane of a race, with the places of rivals along it.
class IRaceLane {
public:
    virtual void CachePoints() = 0; // before anybody is spawned
    virtual ActorSpawnPoint& GetSpawnAt(int racePosition) const = 0;

protected:
    ~IRaceLane() = default;
};
