#pragma once
// Keeps a place of a stage filled: when its enemy has died, one from the places behind it comes, or else the next who waits.
#include "battle/actors/IPostSpawnHandler.h"
#include "engine/core/Component.h"
#include <vector>

class BattleActor;
class EnemyActor;
class M3EnemyPosition;

class FillEnemyPositionWithLaterEnemy : public engine::Component, public IPostSpawnHandler {
public:
    std::vector<engine::Ref<M3EnemyPosition>> m_fillSources;

    bool HasValidEnemy() const;               // one that lives
    void PullEnemyToPosition(bool immediate); // unless there is one

    void OnSpawn(Actor& actor, ActorSpawnPoint*) override;
    void Awake() override;

private:
    using Enemy = engine::Ref<EnemyActor>;
    void Take(const Enemy& enemy, bool immediate);
    Enemy GiveEnemy(bool immediate); // to another place; somebody else comes here then
    void Hold(const Enemy& enemy);
    void LetGo();
    void OnDead(Actor* victim, Actor* attacker);
    void PostEnemyInit();

    engine::Ref<M3EnemyPosition> m_position;
    Enemy m_enemy;
    bool m_isPulling = false; // places may name each other
    static const bool g_described;
};
