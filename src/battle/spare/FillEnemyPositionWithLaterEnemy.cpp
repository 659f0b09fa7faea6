#include "battle/spare/FillEnemyPositionWithLaterEnemy.h"
#include "battle/actors/Actor.h"
#include "battle/actors/EnemyActor.h"
#include "battle/rules/M3Game.h"
#include "engine/core/Describe.h"
#include "foundation/lists/ListExtensions.h"

using engine::Ref;

void FillEnemyPositionWithLaterEnemy::Awake() { m_position = Get<M3EnemyPosition>(); }
bool FillEnemyPositionWithLaterEnemy::HasValidEnemy() const { return m_enemy && m_enemy->Health().IsAlive(); }

void FillEnemyPositionWithLaterEnemy::OnSpawn(Actor& actor, ActorSpawnPoint*)
{
    LetGo();
    m_enemy = actor.GetBelow<EnemyActor>(true);
    actor.Health->RegisterDiedCallback({this, &FillEnemyPositionWithLaterEnemy::OnDead});
    actor.Get<BattleActor>()->RegisterPostInitCallback({this, &FillEnemyPositionWithLaterEnemy::PostEnemyInit});
}

void FillEnemyPositionWithLaterEnemy::Hold(const Enemy& enemy)
{
    LetGo();
    m_enemy = enemy;
    enemy->Health().RegisterDiedCallback({this, &FillEnemyPositionWithLaterEnemy::OnDead});
}

void FillEnemyPositionWithLaterEnemy::LetGo()
{
    if (m_enemy && m_enemy->GetBattleActor()) {
        m_enemy->Health().UnregisterDiedCallback({this, &FillEnemyPositionWithLaterEnemy::OnDead});
        m_enemy->GetBattleActor()->UnregisterPostInitCallback({this, &FillEnemyPositionWithLaterEnemy::PostEnemyInit});
    }
    m_enemy = {};
}

// Who comes into a stage already beaten makes room before it begins.
void FillEnemyPositionWithLaterEnemy::PostEnemyInit()
{
    if (m_enemy && m_enemy->GetBattleActor() && !HasValidEnemy())
        M3Game::Instance()->AddPostSpawnAction({this, [this] { PullEnemyToPosition(true); }});
}

void FillEnemyPositionWithLaterEnemy::OnDead(Actor*, Actor*)
{
    M3Game::Instance()->AddEndOfTurnAction({this, [this] { PullEnemyToPosition(false); }});
}

void FillEnemyPositionWithLaterEnemy::PullEnemyToPosition(bool immediate)
{
    if (HasValidEnemy() || m_isPulling) return;
    m_isPulling = true;
    M3Game& game = *M3Game::Instance();
    std::vector<Ref<M3EnemyPosition>> sources = m_fillSources;
    while (!sources.empty() && !HasValidEnemy()) {
        const Ref<M3EnemyPosition> source = ZT::ListExtensions::PopRandomElement(sources);
        if (const auto filler = source->Get<FillEnemyPositionWithLaterEnemy>()) {
            if (const Enemy enemy = filler->GiveEnemy(immediate)) Take(enemy, immediate);
            continue;
        }
        const auto standing = std::ranges::find_if(
            game.GetEnemies(), [&](const Enemy& enemy) { return enemy->Health().IsAlive() && &enemy->M3Position() == source; });
        if (standing != game.GetEnemies().end()) Take(*standing, immediate);
    }
    if (!HasValidEnemy()) game.SpawnNextEnemy(*m_position); // which tells this place of it
    m_isPulling = false;
}

void FillEnemyPositionWithLaterEnemy::Take(const Enemy& enemy, bool immediate)
{
    Hold(enemy);
    enemy->ChangeSpawn(*m_position, immediate);
}

FillEnemyPositionWithLaterEnemy::Enemy FillEnemyPositionWithLaterEnemy::GiveEnemy(bool immediate)
{
    PullEnemyToPosition(immediate);
    if (!HasValidEnemy()) return {};
    const Enemy enemy = m_enemy;
    LetGo();
    PullEnemyToPosition(immediate);
    return enemy;
}

const bool FillEnemyPositionWithLaterEnemy::g_described =
    engine::Describe<FillEnemyPositionWithLaterEnemy>("FillEnemyPositionWithLaterEnemy")
        .Set<&FillEnemyPositionWithLaterEnemy::m_fillSources>("from");
