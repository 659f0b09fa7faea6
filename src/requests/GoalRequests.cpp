#include "requests/GoalRequests.h"
#include "foundation/Assert.h"
#include "player/PlayerResources.h"
#include "report/Analytics.h"

using engine::EnumText, engine::Value;

CollectAchievementLogic::CollectAchievementLogic(AchievementParams::eAchievementId id)
    : m_id(id), m_achievement(PlayerData::GetStats()->GetAchievement(id))
{
    ZT::Assert::Throw(bool(m_achievement), "There is no such achievement to collect");
    m_data.Serialise("id", id);
    m_data.Serialise("level", m_achievement->Level());
    m_achievement->AddLogicData(m_data);
}

void CollectAchievementLogic::Apply()
{
    PlayerData::GetResources()->_RewardResource(m_achievement->GetReward());
    PlayerData::GetStats()->_CompleteAchievement(m_id);
}

bool CollectAchievementLogic::HandleResponse(const std::string&)
{
    Analytics::Log("collect_achievement",
                   Value::NewObject({{"achievement_id", EnumText(m_id)}, {"achievement_level", m_achievement->Level()}}));
    return true;
}

CollectTaskLogic::CollectTaskLogic(PeriodicTasks::TaskList& list, std::shared_ptr<PeriodicTasks::Task> task)
    : m_list(&list), m_listId(list.ID), m_task(std::move(task))
{
}

void CollectTaskLogic::GetData(ZT::DictWriter& writer)
{
    writer.Serialise("list_id", m_listId);
    writer.Serialise("task_type", m_task->Type);
}

void CollectTaskLogic::Apply()
{
    PlayerData::GetResources()->_RewardResource(m_task->Rewards());
    m_task->_SetCollected();
    PlayerData::GetStats()->OnTaskCompleted(*m_list, *m_task);
}

bool CollectTaskLogic::HandleResponse(const std::string&)
{
    Analytics::Log("collect_daily_task",
                   Value::NewObject({{"list_id", m_listId}, {"task_type", EnumText(m_task->Type)}, {"task_target", m_task->GetTarget()}}));
    return true;
}
