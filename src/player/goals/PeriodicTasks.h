#pragma once
// The player's daily and weekly tasks. The server deals them and counts most of what they ask for. The rest is counted here, from what
// PlayerStats is told, and sent now and then.
#include "engine/core/Task.h"
#include "engine/core/Value.h"
#include "gamedata/GameEnums.h"
#include "gamedata/ResourceCollection.h"
#include <memory>
#include <string>
#include <vector>

namespace ZT {
class DictReader;
}

namespace PeriodicTasks {

using eTaskTypes = eTaskType;
class TaskList;

class Task : public engine::Object {
public:
    struct ItemData { // what a row of the tasks screen shows
        std::string m_description, m_progression;
        float m_percentage = 0; // 1 is all; may be more
    };
    const eTaskTypes Type;
    const engine::Ref<TaskList> List;

    Task(eTaskTypes type, TaskList& list) : Type(type), List(&list) {}
    bool IsCollected() const { return m_isCollected; }
    bool CanCollect() const { return IsComplete() && !m_isCollected; }
    const ResourceCollection& Rewards() const { return m_reward; }
    void _SetCollected() { m_isCollected = true; }

    virtual void Serialise(ZT::DictReader& reader);
    virtual int GetTarget() const = 0;
    virtual bool IsComplete() const = 0;
    virtual ItemData GetItemData() const = 0;
    virtual bool AddAndClearUpdates(const engine::Value& updates) { return (void)updates, false; } // whether there was something to send

private:
    bool m_isCollected = false;
    ResourceCollection m_reward;
};

class SimpleTargetTask : public Task {
public:
    using Task::Task;
    virtual int GetProgress() const = 0; // may go beyond the target

    void Serialise(ZT::DictReader& reader) override;
    int GetTarget() const override { return m_target; }
    bool IsComplete() const override { return GetProgress() >= m_target; }
    ItemData GetItemData() const override;

protected:
    int m_target = 0;
};

// To collect all tasks of a list.
class CompleteAllTasks : public SimpleTargetTask {
public:
    explicit CompleteAllTasks(TaskList& list) : SimpleTargetTask(eTaskTypes::complete_all, list) {}
    int GetProgress() const override;
    void Serialise(ZT::DictReader& reader) override;
};

class TaskList : public engine::Object {
public:
    using TaskPtr = std::shared_ptr<Task>;
    const std::string ID; // "daily_tasks" or "weekly_tasks"
    std::vector<TaskPtr> Tasks;
    const std::shared_ptr<CompleteAllTasks> CompleteAllTask;
    bool IsDirty = false; // something was counted here that the server doesn't know yet

    explicit TaskList(std::string id) : ID(std::move(id)), CompleteAllTask(std::make_shared<CompleteAllTasks>(*this)) {}
    int64_t ExpireTS() const { return m_expireTime; } // by the server's clock; -1 when it has none
    int GetNumTasksReadyToCollect() const;
    void UpdateProgress(); // sends what was counted
    void Serialise(ZT::DictReader& reader);

private:
    engine::Task WaitForExpiry();
    int64_t m_expireTime = -1;
    engine::TaskHandle m_expiryWait;
};

}
