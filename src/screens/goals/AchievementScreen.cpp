#include "screens/goals/AchievementScreen.h"
#include "engine/core/Describe.h"
#include "foundation/Debug.h"
#include "gamedata/settings/ClientTweakParams.h"
#include "platform/analytics/OrvaneAnalytics.h"
#include "player/base/BaseData.h"
#include "player/roster/RosterData.h"
#include "player/WhoPlays.h"
#include "report/Analytics.h"
#include "requests/GoalRequests.h"
#include "screens/base/resources/NameGoods.h"
#include "screens/base/resources/OwnedCounter.h"
#include "screens/crew/heroes/HeroLevelUpScreen.h"
#include "screens/goals/AchievementItem.h"
#include "screens/goals/PeriodicTaskItem.h"
#include "ui/connection/BusyTransactionDialog.h"
#include "ui/dd/Variables.h"
#include "ui/flow/FEFlowController.h"
#include "ui/screens/WhileShown.h"

using engine::EnumText, engine::Ref, engine::Value;

static PlayerStats& Stats() { return *PlayerData::GetStats(); }

template <class T> static void SortByProgress(std::vector<T>& achievements)
{
    std::ranges::stable_sort(achievements, std::greater<>(), [](const T& achievement) { return achievement->GetProgressPercent(); });
}

AchievementScreen::Shown AchievementScreen::Daily()
{
    return {"daily", Stats().m_dailyTasks, *m_completeAllDailyTask, *m_dailyTaskList, m_dailyTasks, m_dailyExpireTS};
}

AchievementScreen::Shown AchievementScreen::Weekly()
{
    return {"weekly", Stats().m_weeklyTasks, *m_completeAllWeeklyTasks, *m_weeklyTaskList, m_weeklyTasks, m_weeklyExpireTS};
}

void AchievementScreen::OnTransitionInStarted()
{
    m_dd = Get<ZT::Variables>();
    Restart();
    ZT::WhileShown(this, Stats().m_playerStatsUpdatedEvent, &AchievementScreen::OnStatsUpdated);
}

void AchievementScreen::Restart()
{
    m_dailyExpireTS = m_weeklyExpireTS = -1;
    m_tabState = eTabState::NONE;
    m_tab = eTab::NONE;
    CloseToolTip();
    Refresh(true);
}

void AchievementScreen::Refresh(bool setTab)
{
    const int goalsToCollect = RefreshGoals();
    RefreshAchievements(goalsToCollect);
    const auto nextGoal = Stats().GetNextGoal();
    if (goalsToCollect > 0 || nextGoal) {
        if (setTab) SetTab(eTab::NEXT_ACHIEVEMENT_GOAL);
        if (nextGoal) m_nextGoalItem->OnInitItem(Value(nextGoal));
        ShowNextGoal(nextGoal.get());
        m_tabState = eTabState::GOALS;
        m_dd->SetVariable("tab_state", EnumText(m_tabState));
        m_dd->SetVariable("has_finished_goals", false);
        return;
    }
    if (m_tabState == eTabState::GOALS) { // the last one was collected just now
        SetTab(eTab::NEXT_ACHIEVEMENT_GOAL);
        m_dd->SetVariable("has_finished_goals", true);
        return;
    }

    if (setTab) {
        const bool onlyWeekly = Stats().m_dailyTasks.GetNumTasksReadyToCollect() <= 0 && Stats().m_weeklyTasks.GetNumTasksReadyToCollect();
        SetTab(onlyWeekly ? eTab::WEEKLY : eTab::DAILY);
    }
    m_tabState = eTabState::TASKS;
    m_dd->SetVariable("tab_state", EnumText(m_tabState));
    Stats().RecordSeenNewTasks();
    ShowTasks(Daily());
    ShowTasks(Weekly());
    if (m_tab == eTab::DAILY || m_tab == eTab::WEEKLY)
        m_dd->SetVariable("expire_ts", m_tab == eTab::DAILY ? m_dailyExpireTS : m_weeklyExpireTS);
}

int AchievementScreen::RefreshGoals()
{
    const auto next = Stats().GetNextGoal();
    std::vector<std::shared_ptr<Achievement>> goals;
    int toCollect = 0, sequential = 0;
    bool isUnbroken = true;
    const auto& all = AchievementParams::Instance()->m_tutorialGoals;
    int reached = 0;
    for (const auto& goal : all) {
        const auto achievement = Stats().GetAchievement(goal.m_achievementId);
        reached += achievement && achievement->Level() > goal.m_index;
        if (!achievement || achievement->Level() != 0 || std::ranges::count(goals, achievement))
            continue; // several of its tiers may be goals
        goals.push_back(achievement);
        isUnbroken &= achievement->IsComplete();
        toCollect += achievement->IsComplete();
        sequential += isUnbroken;
    }
    SortByProgress(goals);
    const bool isNextComplete = next && next->IsComplete();
    m_dd->SetVariable("achievement_goals", Value::NewList(goals));
    std::erase(goals, next);
    m_dd->SetVariable("later_goals", Value::NewList(goals));
    m_dd->SetVariable("has_later_goals", reached + 1 < int(all.size()));
    m_dd->SetVariable("num_achievement_goal_collects", toCollect);
    m_dd->SetVariable("num_sequential_goal_collects", sequential);
    m_dd->SetVariable("has_achievement_goal_collects", !isNextComplete && toCollect > 0);
    m_dd->SetVariable("has_current_goal_collect", isNextComplete);
    m_dd->SetVariable("num_goals", all.size());
    m_dd->SetVariable("goals_reached", reached);
    return toCollect;
}

void AchievementScreen::RefreshAchievements(int goalsToCollect)
{
    auto achievements = Stats().GetAchievements();
    std::erase_if(achievements, [](const auto& achievement) { return !achievement->IsActive(); });
    SortByProgress(achievements);
    const int toCollect = Stats().GetNumAchievementsToCollect() - goalsToCollect;
    const auto next = Stats().GetNextGoal();
    m_dd->SetVariable("achievements", Value::NewList(achievements));
    m_dd->SetVariable("num_achievement_collects", toCollect);
    m_dd->SetVariable("has_achievement_collects", !(next && next->IsComplete()) && toCollect > 0);
}

void AchievementScreen::ShowNextGoal(const Achievement* goal)
{
    const std::string which = goal ? fmt::format("{}_{}", EnumText(goal->GetId()), goal->Level()) : "finished";
    m_dd->SetVariable("next_goal_description", "TEXT_TutorialGoalDescription_" + which);
    m_dd->SetVariable("next_goal_hint", "TEXT_TutorialGoalHint_" + which);
}

// The plot of the building that a goal is about, or a free one for it; -1 for other goals.
static int FindPlotOf(AchievementParams::eAchievementId goal)
{
    using enum AchievementParams::eAchievementId;
    const BaseData& base = *PlayerData::GetBase();
    switch (goal) {
    case hq_upg: return base.GetPlotOf(eBuildingType::stronghold);
    case train_num:
    case hero_train: return base.GetPlotOf(eBuildingType::training_camp);
    case cashf_upg: return base.GetPlotOf(eBuildingType::cash_farm);
    default: return -1;
    }
}

// Who has learned most and can still learn.
static RosterData::HeroPtr FindLearner()
{
    RosterData::HeroPtr learner;
    for (const RosterData::HeroPtr& hero : PlayerData::GetRoster()->GetHeroes())
        if (hero->CanFight() && !hero->IsMaxLevel() && (!learner || hero->GetLevel() > learner->GetLevel())) learner = hero;
    return learner;
}

void AchievementScreen::OnGo()
{
    using enum AchievementParams::eAchievementId;
    const auto goal = Stats().GetNextGoal();
    if (goal) PlayerData::GetBase()->StorageFullSuggestionPlot = FindPlotOf(goal->GetId());
    const char* way = "ON_BACK";
    if (goal && goal->GetId() == campaign_prog) way = "ON_CAMPAIGN";
    if (goal && goal->GetId() == raids_won)
        way = PlayerData::GetLevel() >= ClientTweakParams::Instance()->m_raidUnlockPlayerLevel ? "ON_ENTER_RAID" : "ON_CAMPAIGN";
    if (goal && goal->GetId() == hero_asc) way = "ON_ROSTER";
    if (goal && goal->GetId() == hero_lvl) {
        if (const RosterData::HeroPtr learner = FindLearner()) return HeroLevelUpScreen::Open(learner);
        way = "ON_ROSTER";
    }
    ZT::SendFlowEvent(way);
}

// Tasks

void AchievementScreen::ShowTasks(Shown shown)
{
    if (shown.m_list.ExpireTS() == shown.m_expireTS)
        RefreshRows(shown);
    else
        FillRows(shown);
    shown.m_expireTS = shown.m_list.ExpireTS();
    const int toCollect = shown.m_list.GetNumTasksReadyToCollect();
    m_dd->SetVariable(fmt::format("num_{}_tasks", shown.m_name), shown.m_tasks.size());
    m_dd->SetVariable(fmt::format("num_{}_task_collects", shown.m_name), toCollect);
    m_dd->SetVariable(fmt::format("has_{}_task_collects", shown.m_name), toCollect > 0);
}

// The server may have sent the same tasks anew.
void AchievementScreen::RefreshRows(const Shown& shown)
{
    shown.m_completeAll.Refresh(shown.m_list.CompleteAllTask);
    for (auto& task : shown.m_tasks)
        if (const auto now = FindRow(shown.m_list.Tasks, &PeriodicTasks::Task::Type, task->Type)) task = now;
    shown.m_grid.IterateActiveItems([&](int index, const engine::RectTransform& row) {
        if (const auto item = row.Get<PeriodicTaskItem>()) item->Refresh(shown.m_tasks.at(size_t(index)));
    });
}

void AchievementScreen::FillRows(const Shown& shown)
{
    shown.m_completeAll.OnInitItem(Value(shown.m_list.CompleteAllTask));
    shown.m_tasks = shown.m_list.Tasks;
    std::ranges::stable_sort(shown.m_tasks, {}, [](const auto& task) { return task->IsCollected() ? 2 : task->IsComplete() ? 0 : 1; });
    shown.m_grid.Populate(Value::NewList(shown.m_tasks));
}

static void LogCollected(const char* type, const PeriodicTasks::Task& task, const PeriodicTasks::TaskList& list)
{
    const auto collected = std::ranges::count_if(list.Tasks, &PeriodicTasks::Task::IsCollected) + list.CompleteAllTask->IsCollected();
    Analytics::Log("collect_task",
                   Value::NewObject({{"task_def_id", EnumText(task.Type)}, {"type", type}, {"num_completed", int(collected)}}),
                   OrvaneAnalytics::k_eProductAnalytics);
}

void AchievementScreen::CollectTask(Ref<PeriodicTaskItem> item) // which can wait until there is room
{
    if (item->Task && item->Task->CanCollect()) AcceptLoss(FindLost(item->Task->Rewards()), {this, [this, item] { TakeReward(item); }});
}

void AchievementScreen::TakeReward(Ref<PeriodicTaskItem> item)
{
    const auto task = item ? item->Task : nullptr;
    if (!task || !m_taskList || !task->CanCollect()) return;
    m_taskList->UpdateProgress();
    const auto isOf = [&](const Shown& shown) { return std::ranges::count(shown.m_tasks, task) || &shown.m_completeAll == &*item; };
    const bool isDaily = isOf(Daily()), isWeekly = isOf(Weekly());
    if (isDaily) m_dailyExpireTS = -1;
    if (isWeekly) m_weeklyExpireTS = -1;
    ShowCollected(item->GetTransform(), task->Rewards());
    std::make_shared<CollectTaskLogic>(*m_taskList, task)->Submit();
    if (isDaily || isWeekly) LogCollected(isDaily ? "Daily" : "Weekly", *task, *m_taskList);
    CloseToolTip();
    Refresh(false);
}

void AchievementScreen::ShowCollected(const engine::Transform& from, const ResourceCollection& rewards)
{
    const auto counter = GetBelow<OwnedCounter>();
    if (counter && !rewards.m_items.empty()) counter->Collect(from, rewards.m_items[0].m_resourceType, rewards.m_items[0].m_amount);
}

void AchievementScreen::OnStartDailyTasksClicked()
{
    BusyTransactionDialog::ShowUntilAllComplete({this, [this](TransactionLogic*) { Restart(); }});
}

// Tabs and what a task means

void AchievementScreen::SetTab(eTab tab)
{
    m_tab = tab;
    m_dd->SetVariable("tab", tab);
    if (tab != eTab::DAILY && tab != eTab::WEEKLY) return;
    m_taskList = tab == eTab::DAILY ? &Stats().m_dailyTasks : &Stats().m_weeklyTasks;
    m_dd->SetVariable("expire_ts", m_taskList->ExpireTS());
}

void AchievementScreen::OnTabClicked(std::string tabName)
{
    const auto tab = engine::ParseEnum<eTab>(tabName);
    if (tab == m_tab) return;
    CloseToolTip();
    tab ? SetTab(*tab) : Debug::LogError("Couldn't parse tab name " + tabName, this);
    Refresh(false);
}

void AchievementScreen::ShowToolTip(Ref<PeriodicTaskItem> item)
{
    if (!item->Task) return;
    CloseToolTip();
    m_asked = item;
    item->Get<ZT::Variables>()->SetVariable("is_asked", true);
    m_dd->SetVariable("tool_tip_title", item->Description());
    m_dd->SetVariable("tool_tip_body", "TEXT_TaskToolTip_" + EnumText(item->Task->Type));
    m_dd->SetVariable("show_tooltip", true);
}

void AchievementScreen::CloseToolTip()
{
    if (m_asked) m_asked->Get<ZT::Variables>()->SetVariable("is_asked", false);
    m_asked = {};
    m_dd->SetVariable("show_tooltip", false);
}

const bool AchievementScreen::g_described = engine::Describe<AchievementScreen>("AchievementScreen")
                                                .Set<&AchievementScreen::m_completeAllDailyTask>("all_daily")
                                                .Set<&AchievementScreen::m_completeAllWeeklyTasks>("all_weekly")
                                                .Set<&AchievementScreen::m_dailyTaskList>("daily")
                                                .Set<&AchievementScreen::m_weeklyTaskList>("weekly")
                                                .Set<&AchievementScreen::m_nextGoalItem>("next_goal")
                                                .On<&AchievementScreen::OnTransitionInStarted>("OnTransitionInStarted")
                                                .On<&AchievementScreen::OnTabClicked>("OnTabClicked")
                                                .On<&AchievementScreen::CollectTask>("CollectTask")
                                                .On<&AchievementScreen::ShowToolTip>("ShowToolTip")
                                                .On<&AchievementScreen::CloseToolTip>("CloseToolTip")
                                                .On<&AchievementScreen::OnStartDailyTasksClicked>("OnStartDailyTasksClicked")
                                                .On<&AchievementScreen::OnGo>("OnGo")
                                                .Requires<ZT::Variables>();
