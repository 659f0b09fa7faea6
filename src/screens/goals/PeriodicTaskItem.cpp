#include "screens/goals/PeriodicTaskItem.h"
#include "engine/core/Describe.h"
#include "screens/base/resources/ResourceWidget.h"
#include "ui/dd/Variables.h"

using engine::Value;

void PeriodicTaskItem::OnInitItem(const Value& task)
{
    Get<ZT::Variables>()->SetVariable("is_asked", false);
    Refresh(task.AsRecord<PeriodicTasks::Task>());
}

void PeriodicTaskItem::Refresh(std::shared_ptr<PeriodicTasks::Task> task)
{
    Task = std::move(task);
    if (!Task) return;
    const PeriodicTasks::Task::ItemData data = Task->GetItemData();
    const ResourceCollection& rewards = Task->Rewards();
    m_description = data.m_description;
    ZT::Variables& dd = *Get<ZT::Variables>();
    dd.SetVariable("type", Task->Type);
    dd.SetVariable("name", m_description);
    dd.SetVariable("progress", data.m_progression);
    dd.SetVariable("progress_percent", data.m_percentage);
    if (!rewards.m_items.empty()) dd.SetVariable("rewards", Value(std::make_shared<const ResourceCollection::Item>(rewards.m_items[0])));
    dd.SetVariable("reward_list", ResourceWidget::ListOf(rewards));
    dd.SetVariable("collect", false);
    dd.SetVariable("collect_state", Task->IsCollected() ? "COLLECTED" : Task->IsComplete() ? "CAN_COLLECT" : "NOT_FINISHED");
}

void PeriodicTaskItem::DoCollect() { Get<ZT::Variables>()->SetVariable("collect", true); }

const bool PeriodicTaskItem::g_described =
    engine::Describe<PeriodicTaskItem>("PeriodicTaskItem").On<&PeriodicTaskItem::DoCollect>("DoCollect").Requires<ZT::Variables>();
