// Sets up a stage: the heroes, the enemies on the places of its layout, and those who wait for one.
#include "battle/actors/Actor.h"
#include "battle/actors/ActorController.h"
#include "battle/actors/ActorSpawnPoint.h"
#include "battle/actors/EnemyActor.h"
#include "battle/actors/IRaceLane.h"
#include "battle/actors/M3PlayerTeam.h"
#include "battle/actors/M3StageControl.h"
#include "battle/actors/PlayerHeroActor.h"
#include "battle/around/BattleHud.h"
#include "battle/around/BattleMission.h"
#include "battle/rules/GameplayTracker.h"
#include "battle/rules/M3Game.h"
#include "device/FramerateTracker.h"
#include "engine/core/World.h"
#include "foundation/Debug.h"
#include "foundation/lists/ListExtensions.h"
#include "gamedata/AssetKeys.h"
#include "gamedata/missions/MissionParams.h"
#include "player/clan/PlayerClanData.h"
#include "player/PlayerTutorial.h"
#include "player/WhoPlays.h"

using engine::Ref;
using engine::Vector3;

static constexpr int LONGEST_WAIT = 3;          // moves until an enemy attacks
static const Vector3 RIVAL_SIZE(2.2f, 2, 4.5f); // that the camera makes room for in a race

bool M3Game::Init(int stageIndex, const std::vector<ActorData>& enemies, const std::string& layoutPrefix)
{
    SpawnPlayerTeam();
    SpawnEnemies(enemies, layoutPrefix);
    return InitLevel(stageIndex, layoutPrefix, nullptr);
}

bool M3Game::InitTutorial(int stageIndex, const std::vector<ActorData>& enemies, const std::string& layoutPrefix,
                          const std::vector<int>& enemyMoves)
{
    SpawnPlayerTeam();
    SpawnEnemies(enemies, layoutPrefix);
    return InitLevel(stageIndex, layoutPrefix, &enemyMoves);
}

bool M3Game::InitRaid(const std::vector<ActorData>& enemies, const std::string& layoutPrefix)
{
    const BattleMission& mission = BattleMission::Current();
    if (mission.GetMissionType() == eMissionType::War) m_maxWarBuffTurns = mission.GetWarBuffTurns();
    return Init(0, enemies, layoutPrefix);
}

bool M3Game::InitTitan(int, const std::vector<ActorData>& enemies, const std::string& layoutPrefix)
{
    const PlayerClanData& clan = *PlayerData::GetClanData();
    m_bonusDamageTilesEnabled = clan.IsBuffEffectActive(eClanBuffCategory::titan, eClanBuffType::titan_extra_damage_tiles);
    m_bonusManaTilesEnabled = clan.IsBuffEffectActive(eClanBuffCategory::titan, eClanBuffType::titan_extra_mana_tiles);
    return Init(0, enemies, layoutPrefix);
}

// Heroes stand in the middle of their places. One who was here in an earlier stage is as it was.
void M3Game::SpawnPlayerTeam()
{
    m_playerActors.clear();
    ActorController& actors = *ActorController::Instance();
    ActorController::SpawnPoints points;
    actors.GetSpawnPointsOfType(eActorType::PLAYER, "", points);
    const M3PlayerTeam::HeroTeam& team = M3PlayerTeam::Instance()->Heroes;
    const int firstPoint = (int(points.size()) - int(team.size())) / 2;
    for (int i = 0; i < int(team.size()); ++i) {
        if (!team[size_t(i)]) continue;
        const int place = firstPoint + i;
        const std::string id = fmt::format("PLAYER_{}", place);
        Ref<Actor> actor = actors.GetActor(id);
        if (!actor) {
            actor = actors.SpawnActor(id, *points.at(size_t(place)), "Actors/GunAttackCar");
            actor->Get<BattleActor>()->InitData(team[size_t(i)]);
        }
        m_playerActors.push_back(actor->Get<PlayerHeroActor>());
    }
}

Ref<EnemyActor> M3Game::SpawnEnemy(int index, ActorSpawnPoint& point, const ActorData& data, bool isInCar)
{
    const Ref<Actor> actor = SpawnEnemyActor(eActorType::ENEMY, index, &point, data->GetTemplate(isInCar));
    if (!actor) return {};
    actor->Get<BattleActor>()->InitData(data);
    m_enemyActors.push_back(actor->GetBelow<EnemyActor>(true));
    return m_enemyActors.back();
}

static bool AreEnemiesInCars()
{
    const auto stage = M3StageControl::Instance();
    return !stage || stage->m_spawnEnemiesInCar;
}

void M3Game::SpawnEnemies(const std::vector<ActorData>& enemyData, const std::string& layoutPrefix)
{
    const size_t places = std::min(enemyData.size(), size_t(MissionParams::GetNumEnemiesFromLayoutPrefix(layoutPrefix)));
    m_unspawnedEnemies.assign(enemyData.begin() + ptrdiff_t(places), enemyData.end());
    m_actorStartHealth.clear();
    m_enemyActors.clear();
    for (size_t i = 0; i < places; ++i) {
        const ActorData& data = enemyData[i];
        m_actorStartHealth.push_back(data ? int(data->Health) : -1);
        if (!data) continue;
        const auto point = ActorController::Instance()->GetSpawnPoint(fmt::format("{}_{}", layoutPrefix, i));
        if (point) SpawnEnemy(int(i), *point, data, AreEnemiesInCars());
    }
    for (const ActorData& data : m_unspawnedEnemies) m_actorStartHealth.push_back(data ? int(data->Health) : -1);
    std::erase(m_unspawnedEnemies, nullptr);
    for (const auto& enemy : m_enemyActors)
        if (enemy->Health().IsDead()) enemy->GetActor()->Owner().SetActive(false);
    CacheEnemyData();
    while (!m_postSpawnActions.empty())
        for (const engine::Action<>& action : std::exchange(m_postSpawnActions, {})) action();
}

Ref<Actor> M3Game::SpawnEnemyActor(eActorType actorType, int index, ActorSpawnPoint* spawnPoint, const std::string& actorTemplate)
{
    ActorController& actors = *ActorController::Instance();
    const std::string id = fmt::format("{}_{}", engine::EnumText(actorType), index);
    const Ref<Actor> actor = actors.GetActor(id);
    return actor ? actor : actors.SpawnActor(id, *spawnPoint, ActorKey(actorTemplate));
}

Ref<EnemyActor> M3Game::SpawnNextEnemy(M3EnemyPosition& position)
{
    if (m_unspawnedEnemies.empty()) return {};
    // Its number among all of the stage, in which empty places count too.
    const int index = int(m_actorStartHealth.size() - m_unspawnedEnemies.size());
    const ActorData data = ZT::ListExtensions::PopFront(m_unspawnedEnemies);
    const Ref<EnemyActor> enemy = SpawnEnemy(index, *position.Get<ActorSpawnPoint>(), data, AreEnemiesInCars());
    if (!enemy) return {};
    enemy->InitMoves(LONGEST_WAIT, LONGEST_WAIT);
    if (m_showPlinths) enemy->ShowPlinth();
    return enemy;
}

// Tells each enemy where to go when its neighbours have died, and keeps for the camera where they stand.
void M3Game::CacheEnemyData()
{
    Enemies sorted = m_enemyActors;
    ZT::ListExtensions::SortAscending(sorted, [](const auto& enemy) { return enemy->M3Position().m_minColumn; });
    const auto moveOnDead = [&](EnemyActor& enemy, Enemies neighbours, Vector3 offset) {
        if (offset != Vector3()) enemy.SetMoveOnDeadBehaviour(neighbours, offset);
    };
    for (size_t i = 0; i < sorted.size(); ++i) {
        EnemyActor& enemy = *sorted[i];
        const M3EnemyPosition::MoveOnAllyDead& moves = enemy.M3Position().m_moveOnAllyDead;
        const bool hasLeft = i > 0, hasRight = i + 1 < sorted.size();
        if (hasLeft) moveOnDead(enemy, {sorted[i - 1]}, moves.m_leftEnemyDeadPosition);
        if (hasRight) moveOnDead(enemy, {sorted[i + 1]}, moves.m_rightEnemyDeadPosition);
        if (hasLeft && hasRight) moveOnDead(enemy, {sorted[i - 1], sorted[i + 1]}, moves.m_bothSidesEnemyDeadPosition);
    }
    m_cachedEnemyBounds.clear();
    m_minEnemyColumn = std::numeric_limits<float>::max();
    m_maxEnemyColumn = std::numeric_limits<float>::lowest();
    for (const auto& enemy : m_enemyActors) {
        m_cachedEnemyBounds.push_back({enemy->GetBoundsAtNormalPosition(), enemy->NormalRotation()});
        m_minEnemyColumn = std::min(m_minEnemyColumn, float(enemy->M3Position().m_minColumn));
        m_maxEnemyColumn = std::max(m_maxEnemyColumn, float(enemy->M3Position().m_maxColumn));
    }
}

bool M3Game::InitLevel(int stageIndex, const std::string& layoutPrefix, const std::vector<int>* enemyMoves)
{
    if (m_enemyActors.empty()) {
        Debug::LogErrorFormat("Stage {} in {} has no enemies", stageIndex, layoutPrefix);
        return false;
    }
    m_attackCount = m_totalTileHits = 0;
    m_isReady = m_waitingForHudReady = true;
    m_isEnemyAttacking = m_stageFinished = false;
    m_selectedEnemy = m_focusEnemy = {};
    if (enemyMoves)
        for (size_t i = 0; i < m_enemyActors.size(); ++i)
            m_enemyActors[i]->InitMoves(i < enemyMoves->size() ? (*enemyMoves)[i] : LONGEST_WAIT, LONGEST_WAIT);
    else
        AssignStartingMoves();
    m_comboUiDuration = m_enemyActors.front()->m_delayAttacksAfterCombo ? 1.5f : 3;
    CalcEnemiesRemaining();
    m_initStageEvents(layoutPrefix);
    BattleHud::Current().OnStageReady(stageIndex);
    if (stageIndex == 0) {
        if (const auto framerate = FramerateTracker::Instance()) framerate->Begin();
        GameplayTracker::Instance()->Reset();
    }
    GameplayTracker::Instance()->OnWaveStarted();
    m_showNoHeroTutorial =
        PlayerData::Instance() && !PlayerData::GetTutorial()->IsLessonDone(PlayerTutorial::eLesson::ExplainMissingHeroColour);
    return true;
}

// Rivals drive ahead in lanes, no two in a row in the same one. The camera frames the whole road.
bool M3Game::InitRace(const std::vector<ActorData>& enemies, const std::string& layoutPrefix)
{
    SpawnPlayerTeam();
    for (const auto& hero : m_playerActors) hero->HideModel();
    ActorController& actors = *ActorController::Instance();
    engine::Scratch<Ref<IRaceLane>> lanes = actors.Owner().GetAllBelow<IRaceLane>(true);
    const auto nameOf = [](const Ref<IRaceLane>& lane) { return dynamic_cast<const engine::Component&>(*lane).Name(); };
    ZT::ListExtensions::SortAscending(lanes, nameOf);
    for (const auto& lane : lanes) lane->CachePoints();
    if (lanes.size() < 2) {
        Debug::LogErrorFormat("A race needs lanes, and {} has {}", layoutPrefix, lanes.size());
        return false;
    }
    m_unspawnedEnemies.clear();
    m_actorStartHealth.clear();
    m_enemyActors.clear();
    int lane = 0;
    for (size_t i = 0; i < enemies.size(); ++i) {
        const int other = engine::World::Current().GetRandom().Range(0, int(lanes.size()) - 1);
        lane = other >= lane ? other + 1 : other;
        m_actorStartHealth.push_back(int(enemies[i]->Health));
        SpawnEnemy(int(i), lanes[size_t(lane)]->GetSpawnAt(int(i)), enemies[i], true);
    }
    CacheEnemyData();
    if (!InitLevel(0, layoutPrefix, nullptr)) return false;
    m_cachedEnemyBounds.clear();
    for (const char* corner : {"0_10_1", "3_10_1"})
        if (const auto point = actors.GetSpawnPoint(corner)) {
            const Vector3 half = RIVAL_SIZE * 0.5f;
            m_cachedEnemyBounds.push_back({{point->GetTransform().Position() + Vector3(0, half.y), half}, {}});
        }
    m_minEnemyColumn = 0;
    m_maxEnemyColumn = 6;
    return true;
}

void M3Game::CalcEnemiesRemaining()
{
    const BattleMission& mission = BattleMission::Current();
    m_enemiesRemaining = int(m_unspawnedEnemies.size());
    for (const auto& enemy : m_enemyActors) m_enemiesRemaining += enemy->Health().IsAlive();
    if (!mission.IsSequentialMission(true)) return;
    for (int stage = mission.GetCurrentStageIndex() + 1; stage < mission.GetStageCount(); ++stage)
        m_enemiesRemaining += mission.GetNumEnemiesInStage(stage);
}

// So that not all strike at once. Who stands alone, or behind the others, has the longest wait.
void M3Game::AssignStartingMoves()
{
    Enemies active;
    for (const auto& enemy : m_enemyActors) {
        if (!enemy->IsActive())
            enemy->InitMoves(LONGEST_WAIT, LONGEST_WAIT);
        else if (enemy->Health().IsAlive())
            active.push_back(enemy);
    }
    if (active.size() == 1) return active.front()->InitMoves(LONGEST_WAIT, LONGEST_WAIT);
    std::vector<int> moves{1, 2, 3};
    if (m_enemyActors.size() > 3) moves.push_back(4);
    while (!active.empty()) {
        if (moves.empty()) moves = {1, 2, 3, 4};
        const Ref<EnemyActor> enemy = ZT::ListExtensions::PopRandomElement(active);
        enemy->InitMoves(ZT::ListExtensions::PopRandomElement(moves), LONGEST_WAIT);
    }
}
