#include "player/goals/PlayerStats.h"
#include "engine/core/World.h"
#include "foundation/Debug.h"
#include "foundation/serialiser/DictReader.h"
#include "foundation/storage/PerPlayerPrefs.h"
#include "player/SoundNumbers.h"
#include "report/Analytics.h"

using ZT::PerPlayerPrefs;

static constexpr const char* LAST_SEEN_TASKS = "stats:last_seen_task_ts";
static constexpr double TASK_UPDATE_INTERVAL = 5; // seconds

PlayerStats::PlayerStats() : m_achievements(Achievement::MakeAll()) { Handle("setPlayerStats", &PlayerStats::SetPlayerStats); }

void PlayerStats::MissionChest::Serialise(ZT::DictSerialiser& serialiser)
{
    m_color = eElement::NUM, m_cooldownTS = -1, m_count = 0, m_target = 0;
    serialiser.Serialise("color", m_color);
    serialiser.Serialise("ts", m_cooldownTS);
    serialiser.Serialise("count", m_count);
    serialiser.Serialise("target", m_target);
    State = m_cooldownTS > 0 ? eState::COOLDOWN : m_count < m_target ? eState::ACTIVE : eState::COMPLETE;
}

void PlayerStats::SetPlayerStats(ZT::DictReader& reader)
{
    reader.Serialise("enemy_chest", m_enemyChest);
    reader.Serialise("hero_chest", m_heroChest);
    for (size_t counter = 0; counter < m_counters.size(); ++counter)
        reader.Serialise(engine::EnumText(ePlayerCounter(counter)), m_counters[counter]);

    reader.Push("achievements");
    for (const auto& achievement : m_achievements) {
        int level = achievement->Level();
        SerialiseWithin(reader, engine::EnumText(achievement->GetId()), level, 0, MOST_LEVELS);
        achievement->Init(level);
    }
    reader.Pop();

    const auto readTasks = [&](std::string_view id, TaskList& list) {
        reader.Serialise(id, [&](ZT::DictSerialiser&) { list.Serialise(reader); });
    };
    readTasks("daily_tasks", m_dailyTasks);
    readTasks("weekly_tasks", m_weeklyTasks);
    m_hasUnseenTasks = PerPlayerPrefs::GetInt(LAST_SEEN_TASKS, -1) != int(m_dailyTasks.ExpireTS());
    m_playerStatsUpdatedEvent();
    Analytics::DoUserUpdate();
}

// Achievements

std::shared_ptr<Achievement> PlayerStats::GetAchievement(AchievementParams::eAchievementId id) const
{
    return FindRow(m_achievements, &Achievement::GetId, id);
}

int PlayerStats::GetNumAchievementsToCollect() const
{
    return int(std::ranges::count_if(m_achievements, [](const auto& achievement) { return achievement->IsComplete(); }));
}

int PlayerStats::GetNumToCollect() const
{
    const int ofTasks = m_dailyTasks.GetNumTasksReadyToCollect() + m_weeklyTasks.GetNumTasksReadyToCollect();
    return GetNumAchievementsToCollect() + (AreDailyTasksActive() ? ofTasks : 0); // before that nobody sees them
}

std::shared_ptr<Achievement> PlayerStats::GetNextGoal() const
{
    for (const auto& goal : AchievementParams::Instance()->m_tutorialGoals) {
        const auto achievement = GetAchievement(goal.m_achievementId);
        if (achievement && achievement->IsActive() && achievement->Level() == goal.m_index) return achievement;
    }
    return nullptr;
}

void PlayerStats::_CompleteAchievement(AchievementParams::eAchievementId id)
{
    if (const auto achievement = GetAchievement(id)) achievement->Init(achievement->Level() + 1);
}

// Tasks

bool PlayerStats::AreDailyTasksActive() const { return !m_dailyTasks.Tasks.empty() && !m_weeklyTasks.Tasks.empty() && !GetNextGoal(); }

void PlayerStats::RecordSeenNewTasks()
{
    PerPlayerPrefs::SetInt(LAST_SEEN_TASKS, int(m_dailyTasks.ExpireTS()));
    m_hasUnseenTasks = false;
}

void PlayerStats::UpdateTaskProgress(bool force)
{
    const double now = engine::World::Current().GetClock().RealTime();
    if (!force && now - m_lastTaskUpdateTS < TASK_UPDATE_INTERVAL) return;
    m_lastTaskUpdateTS = now;
    m_weeklyTasks.UpdateProgress();
    m_dailyTasks.UpdateProgress();
}

// What happens in the game

void PlayerStats::OnFarmCollected(const FarmBuildingData& farm, int amount)
{
    m_farmCollectedEvent(farm, amount);
    m_playerStatsUpdatedEvent();
}

void PlayerStats::OnCampaignMissionCompleted(int missionIndex, int count)
try {
    m_campaignMissionCompleteEvent(missionIndex, count);
    m_playerStatsUpdatedEvent();
} catch (const std::exception& exception) { // the report of the mission has to reach the server all the same
    Debug::LogError(exception.what());
}

void PlayerStats::OnLevelupCrewMember(const RosterHero& hero, int levels)
{
    m_levelupCrewMemberEvent(hero, levels);
    m_playerStatsUpdatedEvent();
}

void PlayerStats::OnStartBuildingUpgrade(int plotIndex)
{
    m_startBuildingUpgradeEvent(plotIndex);
    m_playerStatsUpdatedEvent();
}

void PlayerStats::OnKingpinAttacked()
{
    m_kingpinAttackedEvent();
    m_playerStatsUpdatedEvent();
}

void PlayerStats::OnRaidComplete(bool won)
{
    m_raidCompleteEvent(won);
    m_playerStatsUpdatedEvent();
}

void PlayerStats::OnHeistMissionComplete(bool won)
{
    m_heistMissionCompleteEvent(won);
    m_playerStatsUpdatedEvent();
}

void PlayerStats::OnBattleItemsUsed(int numUsed)
{
    m_battleItemsUsed(numUsed);
    m_playerStatsUpdatedEvent();
}

void PlayerStats::OnTaskCompleted(const TaskList& list, const Task& task)
{
    m_periodicTaskCompleted(list, task);
    m_playerStatsUpdatedEvent();
}
