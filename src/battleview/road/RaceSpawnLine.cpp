#include "battleview/road/RaceSpawnLine.h"
#include "battle/actors/Actor.h"
#include "battle/actors/ActorSpawnPoint.h"
#include "battle/actors/EnemyActor.h"
#include "battle/rules/M3Game.h"
#include "battleview/road/RaceSpawnPoint.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"

using engine::Ref;

static constexpr float SCATTER = 0.4f; // of the places behind the last one, in points

// How far the heroes have come, in points: one value for all lanes.
static const engine::WorldLocal<float> g_progress;

void RaceSpawnLine::CachePoints()
{
    m_points = Owner().GetAllBelow<RaceSpawnPoint>(true);
    const auto first = std::ranges::find_if(m_points, [](const auto& point) { return point->m_targetHealth == 1; });
    m_firstSpawnIndex = first == m_points.end() ? -1 : int(first - m_points.begin());
    m_rivals.clear();
    *g_progress = 0;
}

ActorSpawnPoint& RaceSpawnLine::GetSpawnAt(int racePosition) const
{
    return *m_points.at(size_t(racePosition + m_firstSpawnIndex))->Get<ActorSpawnPoint>();
}

void RaceSpawnLine::RegisterEnemy(Actor& actor, RaceSpawnPoint& point)
{
    const Ref<EnemyActor> enemy = actor.GetBelow<EnemyActor>(true);
    const int index = int(std::ranges::find(m_points, Ref<RaceSpawnPoint>(&point)) - m_points.begin());
    float offset = float(index);
    if (index != m_firstSpawnIndex) offset += engine::World::Current().GetRandom().Range(-SCATTER, SCATTER);
    m_rivals.push_back({enemy, offset});
    actor.Health->RegisterDamagable(*this);
    actor.Get<BattleActor>()->RegisterPostInitCallback({this, [this, enemy, offset] { PostEnemyInit(*enemy, offset); }});
}

void RaceSpawnLine::PostEnemyInit(EnemyActor& enemy, float offset)
{
    enemy.SetRaceMode(int(m_points.size()) - int(std::nearbyint(offset)));
    UpdateEnemy(enemy, offset);
}

void RaceSpawnLine::OnDamaged(ActorHealth& health, float amount, eHitType)
{
    if (m_ignoreDamage) return;
    *g_progress += amount / health.StartHealth() * float(m_firstSpawnIndex);
    const auto hit =
        std::ranges::find_if(m_rivals, [&](const Rival& rival) { return rival.m_enemy && &rival.m_enemy->Health() == &health; });
    if (hit != m_rivals.end() && hit->m_offset > *g_progress) {
        health.SetHealth(health.StartHealth());
        hit->m_enemy->GetBattleActor()->SetTargetHealth(health.StartHealth() + health.CurrentArmor());
    }
    const Ref<engine::SceneObject> race = Owner().Parent();
    if (!race) return UpdateEnemyPos(*g_progress);
    for (const Ref<RaceSpawnLine>& lane : race->GetAllBelow<RaceSpawnLine>()) lane->UpdateEnemyPos(*g_progress);
}

void RaceSpawnLine::UpdateEnemyPos(float progress)
{
    for (size_t i = 0; i < m_rivals.size(); ++i)
        if (m_rivals[i].m_enemy && m_rivals[i].m_enemy->Health().IsAlive())
            UpdateEnemy(*m_rivals[i].m_enemy, m_rivals[i].m_offset - progress);
}

void RaceSpawnLine::UpdateEnemy(EnemyActor& enemy, float distance)
{
    if (distance <= 0) {
        m_ignoreDamage = true;
        enemy.Health().DeductHealth(enemy.GetActor().Get(), enemy.Health().CurrentHealth(), eHitType::OVERTAKE);
        m_ignoreDamage = false;
        M3Game::Instance()->CalcEnemiesRemaining();
        return;
    }
    const float place = std::min(distance, float(m_points.size() - 1));
    const size_t next = size_t(std::ceil(place));
    const auto positionOf = [&](size_t index) { return m_points[index]->GetTransform().Position(); };
    enemy.ChangeSpawn(m_points[next]->EnemyPosition(), Lerp(positionOf(next - 1), positionOf(next), place - float(next - 1)), false);
}

const bool RaceSpawnLine::g_described = engine::Describe<RaceSpawnLine>("RaceSpawnLine");
