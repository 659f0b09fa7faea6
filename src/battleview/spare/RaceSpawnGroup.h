#pragma once
// Places beside each other that hold one enemy. When it dies, the enemy of the next group comes forward, and so on down the chain.
#include "engine/core/Component.h"
#include <vector>

class Actor;
class EnemyActor;
class RaceSpawnPoint;

class RaceSpawnGroup : public engine::Component {
public:
    engine::Ref<EnemyActor> Enemy;
    int ActiveSpawnIndex = 0; // where it stands

    bool HasValidEnemy() const;                // one that lives
    int PickSpawnPointIndex(int excludeIndex); // at random, but not that one; -1 excludes none
    engine::Ref<RaceSpawnPoint> GetSpawnPoint(int index) const { return m_points.at(size_t(index)); }
    void RegisterEnemy(Actor& actor, RaceSpawnPoint& point);
    void PullEnemyToPosition();

private:
    void OnDead(Actor* victim, Actor* attacker);
    void CachePoints();
    engine::Ref<RaceSpawnGroup> m_next;
    std::vector<engine::Ref<RaceSpawnPoint>> m_points;
    static const bool g_described;
};
