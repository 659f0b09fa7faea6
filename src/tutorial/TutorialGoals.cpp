// What the player works towards: a button at home that tells how much can be collected, and the next goal with what helps to reach it.
#include "engine/core/Describe.h"
#include "player/base/BaseData.h"
#include "player/goals/Achievement.h"
#include "player/goals/PlayerStats.h"
#include "player/WhoPlays.h"
#include "screens/goals/AchievementItem.h"
#include "ui/dd/Variables.h"
#include "ui/flow/FEFlowController.h"

using engine::Describe, engine::Ref;

// Null while there is no PlayerData, which lets OnEnable and OnDisable return early instead of
// reaching for a player who isn't there.
static PlayerStats* Stats() { return PlayerData::Instance() ? PlayerData::GetStats() : nullptr; }

class TutorialGoalButton : public engine::Component {
public:
    // Only subscribes and shows nothing yet: the variables are filled when the transition in
    // starts, on focus, or when the stats or the base change.
    void OnEnable() override
    {
        if (!Stats()) return;
        Stats()->m_playerStatsUpdatedEvent.Add(this, &TutorialGoalButton::Refresh);
        PlayerData::GetBase()->m_baseUpdatedEvents.Add(this, &TutorialGoalButton::Refresh); // many goals are buildings
    }
    void OnDisable() override
    {
        if (!Stats()) return;
        // Each pair of object and method has to match the one added in OnEnable. A subscription
        // added there needs its removal here, or a disabled button would still be called.
        Stats()->m_playerStatsUpdatedEvent.Remove(this, &TutorialGoalButton::Refresh);
        PlayerData::GetBase()->m_baseUpdatedEvents.Remove(this, &TutorialGoalButton::Refresh);
    }

private:
    void Refresh()
    {
        if (!m_dd) m_dd = Get<ZT::Variables>();
        const PlayerStats& stats = *Stats();
        const int toCollect = stats.GetNumToCollect();
        m_dd->SetVariable("num_collects", toCollect);
        m_dd->SetVariable("has_unseen", stats.HasUnseenTasks());
        m_dd->SetVariable("is_in_tutorial", !stats.AreDailyTasksActive());
        // One thing to collect is enough to change the button: 3 gives "COLLECT", 0 gives
        // "ACTIVE".
        m_dd->SetVariable("state", toCollect > 0 ? "COLLECT" : "ACTIVE");
    }
    void OnClick() { ZT::SendFlowEvent("ON_ENTER_ACHIEVEMENTS"); }
    Ref<ZT::Variables> m_dd;
    static const bool g_described;
};
const bool TutorialGoalButton::g_described = Describe<TutorialGoalButton>("TutorialGoalButton")
                                                 .On<&TutorialGoalButton::Refresh>("OnTransitionInStarted")
                                                 .On<&TutorialGoalButton::Refresh>("OnFocus")
                                                 .On<&TutorialGoalButton::OnClick>("OnClick")
                                                 .Requires<ZT::Variables>();

// Shows one goal at a time. Collecting it calls Refresh, which asks the stats for the next one, so
// the screen moves on without being opened again.
class TutorialGoalScreen : public engine::Component {
    void Init()
    {
        // Init runs at every transition in, but the item is looked up and subscribed to only the
        // first time. Without this check each visit would add another handler, and one collection
        // would refresh several times. Refresh stays outside, so a later visit shows the goal of
        // that moment.
        if (!m_item) {
            m_dd = Get<ZT::Variables>();
            m_item = GetBelow<AchievementItem>(true);
            m_item->m_collectedEvents.Add(this, &TutorialGoalScreen::Refresh);
        }
        Refresh();
    }
    void Refresh()
    {
        m_achievement = Stats()->GetNextGoal();
        // With no goal left the item isn't set up again and keeps what it had; only the texts
        // change.
        if (m_achievement) m_item->OnInitItem(engine::Value(m_achievement));
        // The text keys are built from the goal's id and level, so each level needs its own
        // description and hint. An id whose text is X at level 2 gives
        // "TEXT_TutorialGoalDescription_X_2" and "TEXT_TutorialGoalHint_X_2"; without a goal both
        // end in "finished".
        const std::string which =
            m_achievement ? fmt::format("{}_{}", engine::EnumText(m_achievement->GetId()), m_achievement->Level()) : "finished";
        m_dd->SetVariable("goal_description", "TEXT_TutorialGoalDescription_" + which);
        m_dd->SetVariable("hint", "TEXT_TutorialGoalHint_" + which);
    }
    std::shared_ptr<Achievement> m_achievement;
    Ref<AchievementItem> m_item;
    Ref<ZT::Variables> m_dd;
    static const bool g_described;
};
const bool TutorialGoalScreen::g_described =
    Describe<TutorialGoalScreen>("TutorialGoalScreen").On<&TutorialGoalScreen::Init>("OnTransitionInStarted").Requires<ZT::Variables>();
