#pragma once
// A lane of a race: its points lie in a row, the nearest to the heroes first. Whatever the rivals are dealt brings the heroes nearer to all of
// them, in every lane. None is beaten while it is ahead; whom they reach is overtaken, and out of the race.
#include "battle/actors/IDamageHandler.h"
#include "battle/actors/IRaceLane.h"
#include "engine/core/Component.h"
#include <vector>

class Actor;
class EnemyActor;
class RaceSpawnPoint;

class RaceSpawnLine : public engine::Component, public IRaceLane, public IDamageHandler {
public:
    void CachePoints() override;                                  // the race begins
    ActorSpawnPoint& GetSpawnAt(int racePosition) const override; // 0 is the last place
    int NumPositions() const { return int(m_points.size()) - m_firstSpawnIndex; }
    void RegisterEnemy(Actor& actor, RaceSpawnPoint& point);
    void UpdateEnemyPos(float progress);
    void OnDamaged(ActorHealth& health, float amount, eHitType hitType) override;

private:
    struct Rival {
        engine::Ref<EnemyActor> m_enemy;
        float m_offset; // where it started, in points
    };
    void PostEnemyInit(EnemyActor& enemy, float offset);
    void UpdateEnemy(EnemyActor& enemy, float distance);

    std::vector<engine::Ref<RaceSpawnPoint>> m_points;
    int m_firstSpawnIndex = -1; // of the point where the last one starts
    std::vector<Rival> m_rivals;
    bool m_ignoreDamage = false; // the lane itself deals it
    static const bool g_described;
};
