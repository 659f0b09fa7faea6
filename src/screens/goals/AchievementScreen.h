#pragma once
// What the player works towards. At first it leads through the goals of the beginning, one after the other; once all are reached it shows the
// tasks of the day and the week. All achievements are there all the time.
#include "engine/core/Enum.h"
#include "player/goals/PlayerStats.h"
#include "ui/lists/UIGridPopulator.h"

class AchievementItem;
class PeriodicTaskItem;
namespace ZT {
class Variables;
}

class AchievementScreen : public engine::Component {
public:
    enum class eTabState { NONE, GOALS, TASKS };
    enum class eTab { NONE, DAILY, WEEKLY, ACHIEVEMENTS, ACHIEVEMENT_GOALS, NEXT_ACHIEVEMENT_GOAL };

    void Refresh(bool setTab); // also chooses the tab to begin with
    void SetTab(eTab tab);
    void OnTabClicked(std::string tabName);
    void CollectTask(engine::Ref<PeriodicTaskItem> item);                                 // does nothing unless it is done
    void ShowCollected(const engine::Transform& from, const ResourceCollection& rewards); // flies to the bar above
    void ShowToolTip(engine::Ref<PeriodicTaskItem> item);
    void CloseToolTip();
    void OnStartDailyTasksClicked();
    void OnGo(); // leads to where the next goal is reached

private:
    using Tasks = std::vector<std::shared_ptr<PeriodicTasks::Task>>;
    struct Shown { // one of the two lists, with what shows it
        const char* m_name;
        PeriodicTasks::TaskList& m_list;
        PeriodicTaskItem& m_completeAll;
        ZT::UIGridPopulator& m_grid;
        Tasks& m_tasks;
        int64_t& m_expireTS;
    };
    Shown Daily();
    Shown Weekly();
    void OnTransitionInStarted();
    void OnStatsUpdated() { Refresh(false); }
    void Restart();
    void TakeReward(engine::Ref<PeriodicTaskItem> item);
    int RefreshGoals(); // how many can be collected
    void RefreshAchievements(int goalsToCollect);
    void ShowNextGoal(const Achievement* goal);
    void ShowTasks(Shown shown);
    static void RefreshRows(const Shown& shown);
    static void FillRows(const Shown& shown);

    engine::Ref<PeriodicTaskItem> m_completeAllDailyTask, m_completeAllWeeklyTasks;
    engine::Ref<ZT::UIGridPopulator> m_dailyTaskList, m_weeklyTaskList;
    engine::Ref<AchievementItem> m_nextGoalItem;
    engine::Ref<ZT::Variables> m_dd;
    engine::Ref<PeriodicTasks::TaskList> m_taskList;     // of the tab
    engine::Ref<PeriodicTaskItem> m_asked;               // whose meaning is shown
    Tasks m_dailyTasks, m_weeklyTasks;                   // as the rows stand
    int64_t m_dailyExpireTS = -1, m_weeklyExpireTS = -1; // of the list that the rows were made of; -1: they have to be made anew
    eTabState m_tabState = eTabState::NONE;
    eTab m_tab = eTab::NONE;
    static const bool g_described;
};
ENUM_NAMES(AchievementScreen::eTabState, NONE, GOALS, TASKS)
ENUM_NAMES(AchievementScreen::eTab, NONE, DAILY, WEEKLY, ACHIEVEMENTS, ACHIEVEMENT_GOALS, NEXT_ACHIEVEMENT_GOAL)
