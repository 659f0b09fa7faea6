// How a stage ends, what it has cost, and the lessons and reports on the way.
#include "battle/actors/Actor.h"
#include "battle/actors/EnemyActor.h"
#include "battle/actors/M3PlayerTeam.h"
#include "battle/actors/PlayerHeroActor.h"
#include "battle/around/BattleHud.h"
#include "battle/around/BattleMission.h"
#include "battle/rules/M3Autoplay.h"
#include "battle/rules/M3Game.h"
#include "engine/core/World.h"
#include "foundation/Debug.h"
#include "foundation/text/Localization.h"
#include "player/Lessons.h"
#include "player/PlayerTutorial.h"
#include "report/Analytics.h"
#include <fmt/ranges.h>

using engine::Value;
using engine::World;
using eLesson = PlayerTutorial::eLesson;

static constexpr double LONGEST_OVERRUN = 30; // seconds after the end of a war in which an attack still counts

static bool IsBeaten(const BattleActor& actor) { return actor.Health().IsDead() && actor.IsOutOfPlay(); }

bool M3Game::ShouldWin() const
{
    return m_isReady && !m_stageFinished &&
           std::ranges::all_of(m_enemyActors, [](const auto& enemy) { return IsBeaten(*enemy->GetBattleActor()); });
}

bool M3Game::ShouldLose() const
{
    return m_isReady && !m_stageFinished &&
           std::ranges::all_of(m_playerActors, [](const auto& hero) { return !hero || IsBeaten(*hero->GetBattleActor()); });
}

void M3Game::CheckForWin()
{
    if (!ShouldWin()) return;
    m_stageFinished = true;
    BattleMission::Current().StageFinished(eMissionState::Won, int(m_enemyActors.size()));
}

void M3Game::CheckForLoss()
{
    if (!ShouldLose()) return;
    m_stageFinished = true;
    const auto killed = std::ranges::count_if(m_enemyActors, [](const auto& enemy) { return enemy->Health().IsDead(); });
    BattleMission::Current().StageFinished(eMissionState::Lost, int(killed));
}

void M3Game::QuitMission(bool submitResults)
{
    BattleMission& mission = BattleMission::Current();
    mission.QuitMission(submitResults);
    if (mission.GetState() == eMissionState::Active) return; // some can't be quit
    m_stageFinished = true;
    StopTasks(); // those whom they are about have left
}

engine::Task M3Game::EndStageAfterSpecials()
{
    co_await engine::Until([this] { return m_activeSpecialCount <= 0; });
    if (m_maxBattleEndTime == -1 || World::Current().GetClock().RealTime() <= m_maxBattleEndTime + LONGEST_OVERRUN) {
        BattleMission::Current().StageFinished(eMissionState::TimeUp, 0);
        co_return;
    }
    BattleHud::Current().TellOverrun({this, [this](bool) { QuitMission(false); }});
}

// What each enemy has lost, by the places of the stage.
std::vector<int> M3Game::GetEnemyDamage() const
{
    std::vector<int> damage;
    auto enemy = m_enemyActors.begin();
    for (const int startHealth : m_actorStartHealth) {
        const bool isThere = startHealth != -1 && enemy != m_enemyActors.end();
        damage.push_back(isThere ? startHealth - std::max(0, int((*enemy++)->Health().CurrentHealth())) : 0);
    }
    return damage;
}

int M3Game::GetTitanStartHealth() const
{
    int health = 0;
    for (const int startHealth : m_actorStartHealth) health += std::max(0, startHealth);
    return health;
}

int M3Game::GetTitanEndHealth() const
{
    int health = 0;
    for (const auto& enemy : m_enemyActors) health += std::max(0, int(enemy->Health().CurrentHealth()));
    for (const ActorData& data : m_unspawnedEnemies) health += int(data->Health);
    return health;
}

int M3Game::GetTitanDamage() const
{
    int damage = 0;
    for (const int one : GetEnemyDamage()) damage += one;
    return damage;
}

// Between two turns all that was decided has landed: what an actor will have is what it has. Only a hero's special may still be on its way
// when the player went on at once.
void M3Game::CheckTargetHealth(const char* label)
{
    if (!m_checkTargetHealth || m_activeSpecialCount > 0) return;
    const auto isWrong = [](const BattleActor& actor, float armor) {
        return std::max(0.f, actor.Health().CurrentHealth() + armor) != actor.TargetHealth();
    };
    m_checkTargetHealth =
        std::ranges::none_of(EnemyActors(), [&](const auto& enemy) { return isWrong(*enemy, enemy->Health().CurrentArmor()); }) &&
        std::ranges::none_of(HeroActors(), [&](const auto& hero) { return isWrong(*hero, 0); });
    if (!m_checkTargetHealth) LogGameplayError(label);
}

static Value DescribeBattle(const M3Game& game, const std::string& error)
{
    Value record = Value::NewObject();
    const BattleMission& mission = BattleMission::Current();
    record.Set("error", error);
    record.Set("mission_id", mission.GetMissionId());
    record.Set("titan_id", mission.GetTitanId());
    record.Set("mission_type", engine::EnumText(mission.GetMissionType()));
    record.Set("stage", mission.GetCurrentStageIndex());
    record.Set("is_autoplaying", M3Autoplay::Instance()->IsActive());

    const auto since = [&](int turn) { return turn == -1 ? -1 : game.TotalTurns() - turn; };
    const auto describe = [&](const std::string& prefix, const BattleActor& actor) {
        const ActorHealth& health = actor.Health();
        record.Set(prefix + "def_id", actor.Data()->GetDefId());
        record.Set(prefix + "health", health.CurrentHealth());
        if (actor.ActorType() == eActorType::ENEMY) record.Set(prefix + "armour", health.CurrentArmor());
        record.Set(prefix + "target_health", actor.TargetHealth());
        record.Set(prefix + "max_health", health.StartHealth());
        record.Set(prefix + "mana", actor.Mana());
        record.Set(prefix + "turns_since_special", since(actor.LastSpecialTurn()));
    };
    const M3Game::Enemies& enemies = game.GetEnemies();
    for (size_t i = 0; i < enemies.size(); ++i) {
        const std::string prefix = fmt::format("enemy_{}_", i);
        const BattleActor& enemy = *enemies[i]->GetBattleActor();
        describe(prefix, enemy);
        record.Set(prefix + "moves", enemies[i]->MovesUntilAttack());
        record.Set(prefix + "buffs", enemy.Buffs().GetDebugString());
    }
    const BattleActors heroes = game.HeroActors();
    for (size_t i = 0; i < heroes.size(); ++i) {
        const std::string prefix = fmt::format("player_{}_", i);
        describe(prefix, *heroes[i]);
        record.Set(prefix + "buffs", heroes[i]->Buffs().GetDebugString());
    }
    const auto& items = M3PlayerTeam::Instance()->BattleItems;
    for (size_t i = 0; i < items.size(); ++i) {
        const std::string prefix = fmt::format("item_{}_", i);
        record.Set(prefix + "def_id", items[i].m_id);
        record.Set(prefix + "spent", items[i].m_spent);
        record.Set(prefix + "turns_since_use", since(items[i].m_lastTurnUsed));
    }
    return record;
}

void M3Game::LogGameplayError(const std::string& error)
{
    Debug::LogError(error);
    const Value record = DescribeBattle(*this, error);
    record.Set("last_turn_tiles", fmt::format("{}", fmt::join(m_lastTurnTilesMade, ",")));
    Analytics::Log("gameplay_error", record);
}

void M3Game::OfferLessons()
{
    const Lessons& lessons = Lessons::Current();
    if (m_stageFinished || !BattleHud::Current().IsHudReady() || !lessons.HasLessons() || lessons.IsLessonRunning() || !m_isReady ||
        IsGameplayBusy() || M3Autoplay::Instance()->IsActive() || HasClock())
        return;
    if (BattleMission::Current().GetState() != eMissionState::Active || BattleHud::Current().IsAsking()) return;
    CheckForAimSpecialTutorial();
    if (!lessons.IsLessonRunning()) CheckForUseBattleItemTutorial();
}

void M3Game::CheckForAimSpecialTutorial()
{
    if (PlayerData::GetTutorial()->IsLessonDone(eLesson::AimSpecial) || m_selectedEnemy) return;
    if (std::ranges::count_if(m_enemyActors, [](const auto& enemy) { return enemy->Health().IsAlive(); }) < 2) return;
    if (std::ranges::any_of(HeroActors(), [](const auto& hero) { return hero->IsReadyToAim(); }))
        Lessons::Current().StartLesson(eLesson::AimSpecial);
}

void M3Game::CheckForUseBattleItemTutorial()
{
    if (PlayerData::GetTutorial()->IsLessonDone(eLesson::UseBattleItem) || !BattleMission::Current().AreBattleItemsEnabled()) return;
    const bool hasFirstAid = std::ranges::any_of(M3PlayerTeam::Instance()->BattleItems,
                                                 [](const auto& item) { return item.m_id == eResourceType::b1_1 && item.IsLeft(); });
    constexpr float WORTH_A_PLASTER = 0.8f; // of the health; whoever has more looks well
    const auto isHurt = [](const auto& hero) {
        return hero->Health().IsAlive() && hero->Health().CurrentHealth() < WORTH_A_PLASTER * hero->Health().StartHealth();
    };
    if (hasFirstAid && !AreVisualsEffectsPlaying() && std::ranges::any_of(HeroActors(), isHurt))
        Lessons::Current().StartLesson(eLesson::UseBattleItem);
}

void M3Game::DebugSetEnemies(const Enemies& enemies)
{
    for (const auto& enemy : m_enemyActors) {
        enemy->GetActor()->Owner().SetActive(false);
        enemy->DisablePlinth();
    }
    m_enemyActors = enemies;
    for (const auto& enemy : m_enemyActors) {
        enemy->GetActor()->Owner().SetActive(true);
        enemy->UpdatePlinthVisibility();
    }
    m_cachedEnemyBounds.assign(enemies.size(), {});
    RecacheBounds();
}
