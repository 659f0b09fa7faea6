#include "battleview/road/RaceSpawnPoint.h"
#include "battle/actors/M3EnemyPosition.h"
#include "battleview/road/RaceSpawnLine.h"
#include "engine/core/Describe.h"

M3EnemyPosition& RaceSpawnPoint::EnemyPosition() const
{
    if (!m_position) m_position = Get<M3EnemyPosition>();
    return *m_position;
}

void RaceSpawnPoint::OnSpawn(Actor& actor, ActorSpawnPoint*) { GetAbove<RaceSpawnLine>()->RegisterEnemy(actor, *this); }

const bool RaceSpawnPoint::g_described =
    engine::Describe<RaceSpawnPoint>("RaceSpawnPoint").Set<&RaceSpawnPoint::m_targetHealth>("target_health");
