#pragma once
// A row of the day's or the week's tasks. AchievementScreen collects it.
#include "engine/core/Component.h"
#include "player/goals/PeriodicTasks.h"
#include "ui/lists/IGridPopulatorItem.h"

class PeriodicTaskItem : public engine::Component, public ZT::IGridPopulatorItem {
public:
    std::shared_ptr<PeriodicTasks::Task> Task;

    void OnInitItem(const engine::Value& task) override; // anything else: none
    void Refresh(std::shared_ptr<PeriodicTasks::Task> task);
    void DoCollect(); // the row shows that it is being collected
    const std::string& Description() const { return m_description; }

private:
    std::string m_description;
    static const bool g_described;
};
