#include "player/goals/PeriodicTasks.h"
#include "foundation/Assert.h"
#include "foundation/Debug.h"
#include "foundation/serialiser/DictReader.h"
#include "foundation/text/Localization.h"
#include "foundation/text/StringUtils.h"
#include "player/goals/PlayerStats.h"
#include "player/PlayerData.h"
#include "player/PlayerResources.h"
#include "server/GenericServerTransactionLogic.h"
#include "server/ServerTimeWait.h"

using engine::EnumText, engine::Value, ZT::Localization, ZT::StringUtils;

namespace PeriodicTasks {

static int Clamped(int64_t number) { return int(std::clamp<int64_t>(number, INT32_MIN, INT32_MAX)); }

void Task::Serialise(ZT::DictReader& reader)
{
    m_isCollected = false;
    reader.Serialise("collected", m_isCollected);
    reader.Serialise("reward", m_reward);
}

void SimpleTargetTask::Serialise(ZT::DictReader& reader)
{
    Task::Serialise(reader);
    reader.Serialise("target", m_target);
}

Task::ItemData SimpleTargetTask::GetItemData() const
{
    const std::string singular = "TEXT_TaskDescription_Singular_" + EnumText(Type), target = StringUtils::GetNiceNumber(m_target, true);
    ItemData data;
    data.m_description =
        m_target <= 1 && Localization::Exists(singular)
            ? Localization::Get(singular)
            : Localization::Format("TEXT_TaskDescription_" + EnumText(Type), StringUtils::GetNiceNumber(m_target, true, true));
    data.m_progression = fmt::format("{}/{}", StringUtils::GetNiceNumber(std::min(GetProgress(), m_target), true, true), target);
    data.m_percentage = m_target > 0 ? float(GetProgress()) / float(m_target) : 1;
    return data;
}

int CompleteAllTasks::GetProgress() const { return int(std::ranges::count_if(List->Tasks, &Task::IsCollected)); }

void CompleteAllTasks::Serialise(ZT::DictReader& reader)
{
    SimpleTargetTask::Serialise(reader);
    m_target = int(List->Tasks.size());
}

namespace {

PlayerStats& Stats() { return *PlayerData::GetStats(); }

// Compares a lifetime number, which the server counts, with what it was when the task was dealt.
class PlayerStatTask : public SimpleTargetTask {
public:
    using SimpleTargetTask::SimpleTargetTask;
    virtual int GetPlayerStat() const = 0;
    int GetProgress() const override { return Clamped(int64_t(GetPlayerStat()) - m_startValue); }
    void Serialise(ZT::DictReader& reader) override
    {
        SimpleTargetTask::Serialise(reader);
        reader.Serialise("start", m_startValue);
    }

private:
    int m_startValue = 0;
};

template <eTaskTypes type> class Counted : public PlayerStatTask {
public:
    static constexpr eTaskTypes TYPE = type;
    explicit Counted(TaskList& list) : PlayerStatTask(type, list) {}
    int GetPlayerStat() const override { return Stats().Count(WhatCounts::GetCounter(type).value()); }
};

// Counts here. What was counted since the server last sent the list is sent as the whole progress.
class ClientStatTask : public SimpleTargetTask {
public:
    using SimpleTargetTask::SimpleTargetTask;
    int GetProgress() const override { return m_progress; }
    void Serialise(ZT::DictReader& reader) override
    {
        SimpleTargetTask::Serialise(reader);
        reader.Serialise("progress", m_progress);
    }
    bool AddAndClearUpdates(const Value& updates) override
    {
        if (!std::exchange(m_isDirty, false)) return false;
        ZT::Assert::TestFormat(!updates.Contains(EnumText(Type)), "Update added twice for {}", EnumText(Type));
        updates.Set(EnumText(Type), m_progress);
        return true;
    }

protected:
    void IncrementProgress(int amount)
    {
        if (IsComplete()) return;
        m_progress = Clamped(int64_t(m_progress) + amount);
        m_isDirty = List->IsDirty = true;
    }

private:
    int m_progress = 0;
    bool m_isDirty = false;
};

// Adds what a function makes of each report of one kind.
template <eTaskTypes type, auto event, auto amount> class Reported : public ClientStatTask {
public:
    static constexpr eTaskTypes TYPE = type;
    explicit Reported(TaskList& list) : ClientStatTask(type, list)
    {
        (Stats().*event).Add(this, [this](const auto&... report) {
            if (const int more = amount(report...)) IncrementProgress(more);
        });
    }
};

// Any rise counts; after a loss, earning it back counts again.
template <eTaskTypes type, eResourceType resource> class EarnResource : public ClientStatTask {
public:
    static constexpr eTaskTypes TYPE = type;
    explicit EarnResource(TaskList& list) : ClientStatTask(type, list), m_current(PlayerData::GetResources()->GetResource(resource))
    {
        PlayerData::GetResources()->m_resourcesUpdatedEvent.Add(this, &EarnResource::OnResourcesUpdated);
    }

private:
    void OnResourcesUpdated()
    {
        const int before = std::exchange(m_current, PlayerData::GetResources()->GetResource(resource));
        if (m_current > before) IncrementProgress(Clamped(int64_t(m_current) - before));
    }
    int m_current;
};

constexpr auto ONE = [](const auto&...) { return 1; };
constexpr auto ITSELF = [](int amount) { return amount; };
constexpr auto SECOND = [](const auto&, int amount) { return amount; };
constexpr auto ALL_DAILY = [](const TaskList& list, const Task& task) {
    return int(list.ID == "daily_tasks" && task.Type == eTaskTypes::complete_all);
};

using enum eTaskTypes;
using CollectFarmMetal = Counted<collect_farm_metal>;
using CollectFarmCash = Counted<collect_farm_cash>;
using CollectFarm = Reported<collect_farm, &PlayerStats::m_farmCollectedEvent, ONE>;
using EarnMetal = EarnResource<earn_metal, eResourceType::metal>;
using EarnCash = EarnResource<earn_cash, eResourceType::cash>;
using CampaignMissions = Reported<campaign_missions, &PlayerStats::m_campaignMissionCompleteEvent, SECOND>;
using LevelupCrew = Reported<levelup_crew, &PlayerStats::m_levelupCrewMemberEvent, SECOND>;
using StartBuildingUpgrade = Reported<start_building_upgrade, &PlayerStats::m_startBuildingUpgradeEvent, ONE>;
using TrainCrew = Counted<train_crew>;
using FindRecruits = Counted<find_recruits>;
using AttackKingpins = Reported<attack_kingpins, &PlayerStats::m_kingpinAttackedEvent, ONE>;
using ContactCrew = Counted<contact_crew>;
using FinishRaids = Reported<finish_raids, &PlayerStats::m_raidCompleteEvent, ONE>;
using WinRaids = Counted<win_raids>;
using UseBattleItems = Reported<use_battle_items, &PlayerStats::m_battleItemsUsed, ITSELF>;
using DonateBuffs = Counted<donate_buffs>;
using HeistMissions = Reported<heist_missions, &PlayerStats::m_heistMissionCompleteEvent, ONE>;
using KillEnemies = Counted<kill_enemies>;
using KillCrew = Counted<kill_crew>;
using CompleteAllDailyTasks = Reported<complete_all_daily_tasks, &PlayerStats::m_periodicTaskCompleted, ALL_DAILY>;

template <class... T> TaskList::TaskPtr CreateOneOf(eTaskTypes type, TaskList& list)
{
    TaskList::TaskPtr task;
    ((T::TYPE == type && (task = std::make_shared<T>(list))), ...);
    return task;
}

TaskList::TaskPtr CreateTask(eTaskTypes type, TaskList& list)
{
    return CreateOneOf<CollectFarmMetal, CollectFarmCash, CollectFarm, EarnMetal, EarnCash, CampaignMissions, LevelupCrew,
                       StartBuildingUpgrade, TrainCrew, FindRecruits, AttackKingpins, ContactCrew, FinishRaids, WinRaids, UseBattleItems,
                       DonateBuffs, HeistMissions, KillEnemies, KillCrew, CompleteAllDailyTasks>(type, list);
}

}

void TaskList::Serialise(ZT::DictReader& reader)
{
    int64_t expireTime = -1;
    std::vector<TaskPtr> tasks;
    reader.Serialise("expire_ts", expireTime);
    reader.IterateArray("tasks", [&](int, ZT::DictReader* data) {
        eTaskTypes type = invalid;
        if (data) data->Serialise("type", type);
        if (type == invalid) return;
        const TaskPtr task = CreateTask(type, *this);
        if (!task) return Debug::LogErrorCat("Failed to create Daily Task - ", EnumText(type));
        task->Serialise(*data);
        tasks.push_back(task);
    });
    m_expireTime = expireTime;
    Tasks = std::move(tasks);
    reader.Push("complete_all");
    CompleteAllTask->Serialise(reader);
    reader.Pop();

    const auto player = PlayerData::Instance();
    player->Stop(m_expiryWait);
    if (m_expireTime > 0) player->StartTask(m_expiryWait, WaitForExpiry());
}

engine::Task TaskList::WaitForExpiry()
{
    co_await ServerTimeAfter(double(m_expireTime));
    std::make_shared<GenericServerTransactionLogic>("refreshDailyTasks")->Submit();
}

int TaskList::GetNumTasksReadyToCollect() const
{
    if (m_expireTime < 0 || Tasks.empty()) return 0;
    return int(std::ranges::count_if(Tasks, &Task::CanCollect)) + int(CompleteAllTask->CanCollect());
}

void TaskList::UpdateProgress()
{
    if (!std::exchange(IsDirty, false)) return;
    const Value progress = Value::NewObject();
    for (const TaskPtr& task : Tasks) task->AddAndClearUpdates(progress);
    if (!progress.Size()) return;
    const auto request = std::make_shared<GenericServerTransactionLogic>("bulkUpdateTaskProgress");
    request->AddData("list_id", ID);
    request->AddData("progress", progress);
    request->Submit();
}

}
