#pragma once
// Requests that collect what an achievement or a task pays. The reward is there at once.
#include "player/goals/PlayerStats.h"
#include "server/TransactionLogic.h"

class CollectAchievementLogic : public Request<"collectAchievement"> { // its current tier
public:
    explicit CollectAchievementLogic(AchievementParams::eAchievementId id);

protected:
    void Apply() override;
    bool HandleResponse(const std::string& json) override;

private:
    const AchievementParams::eAchievementId m_id;
    const std::shared_ptr<Achievement> m_achievement;
};

class CollectTaskLogic : public Request<"collectTask"> { // also the one for completing all
public:
    CollectTaskLogic(PeriodicTasks::TaskList& list, std::shared_ptr<PeriodicTasks::Task> task);

protected:
    void GetData(ZT::DictWriter& writer) override;
    void Apply() override;
    bool HandleResponse(const std::string& json) override;

private:
    const engine::Ref<PeriodicTasks::TaskList> m_list;
    const std::string m_listId;
    const std::shared_ptr<PeriodicTasks::Task> m_task;
};
