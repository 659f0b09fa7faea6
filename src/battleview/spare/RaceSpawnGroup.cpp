/*
 * Keeps a chain of groups filled from behind. RegisterEnemy ties an enemy to a group and listens
 * for its death; the death queues a pull for the end of the turn, and the pull takes over the next
 * group's enemy and goes on down the chain.
 */
#include "battleview/spare/RaceSpawnGroup.h"
#include "battle/actors/Actor.h"
#include "battle/actors/EnemyActor.h"
#include "battle/rules/M3Game.h"
#include "battleview/road/RaceSpawnPoint.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"

void RaceSpawnGroup::CachePoints() { m_points = Owner().GetAllBelow<RaceSpawnPoint>(true); }
bool RaceSpawnGroup::HasValidEnemy() const { return Enemy && Enemy->Health().IsAlive(); }

int RaceSpawnGroup::PickSpawnPointIndex(int excludeIndex)
{
    CachePoints();
    engine::Random& random = engine::World::Current().GetRandom();
    if (excludeIndex == -1) return random.Range(0, int(m_points.size()));
    const int other = random.Range(0, int(m_points.size()) - 1);
    // Steps over the excluded place: with 4 points and 1 excluded, 0, 1 and 2 become 0, 2 and 3.
    return other >= excludeIndex ? other + 1 : other;
}

void RaceSpawnGroup::RegisterEnemy(Actor& actor, RaceSpawnPoint& point)
{
    CachePoints();
    ActiveSpawnIndex = int(std::ranges::find(m_points, engine::Ref<RaceSpawnPoint>(&point)) - m_points.begin());
    Enemy = actor.GetBelow<EnemyActor>(true);
    actor.Health->RegisterDiedCallback({this, &RaceSpawnGroup::OnDead});
}

void RaceSpawnGroup::OnDead(Actor*, Actor*) { M3Game::Instance()->AddEndOfTurnAction({this, &RaceSpawnGroup::PullEnemyToPosition}); }

void RaceSpawnGroup::PullEnemyToPosition()
{
    if (Enemy) Enemy->Health().UnregisterDiedCallback({this, &RaceSpawnGroup::OnDead});
    Enemy = {};
    // A gap ends the pull, so groups beyond it stay as they are.
    if (!m_next || !m_next->HasValidEnemy()) return;
    CachePoints();
    Enemy = m_next->Enemy;
    ActiveSpawnIndex = m_next->ActiveSpawnIndex;
    Enemy->Health().RegisterDiedCallback({this, &RaceSpawnGroup::OnDead});
    // The index comes from the next group, so this one needs a point at that index too.
    Enemy->ChangeSpawn(GetSpawnPoint(ActiveSpawnIndex)->EnemyPosition(), false);
    // Last, because this clears the next group's Enemy, which was read above.
    m_next->PullEnemyToPosition();
}

const bool RaceSpawnGroup::g_described = engine::Describe<RaceSpawnGroup>("RaceSpawnGroup").Set<&RaceSpawnGroup::m_next>("next");
