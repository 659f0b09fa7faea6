// How the front end's graphs reach the lessons.
#include "engine/core/Describe.h"
#include "engine/graph/GraphAction.h"
#include "gamedata/base/BaseParams.h"
#include "gamedata/settings/ClientTweakParams.h"
#include "player/base/BaseData.h"
#include "player/PlayerTutorial.h"
#include "player/WhoPlays.h"
#include "screens/base/BaseWidgetManager.h"
#include "tutorial/TutorialManager.h"
#include "ui/pointer/TutorialMaskTarget.h"
#include "ui/screens/FEScreenManager.h"

using engine::Describe, engine::GraphAction;
using eLesson = PlayerTutorial::eLesson;

// The node finishes in the same call that hands the event over, so the graph goes on at once and
// doesn't wait for what the event sets off.
class TriggerTutorialEvent : public GraphAction {
    std::string m_event;
    void OnEnter() override
    {
        TutorialManager::Instance()->TriggerTutorialEvent(m_event);
        Finish();
    }
    static const bool g_described;
};
const bool TriggerTutorialEvent::g_described =
    Describe<TriggerTutorialEvent>("TriggerTutorialEvent").Set<&TriggerTutorialEvent::m_event>("event");

class LogTutorialEvent : public GraphAction {
    std::string m_event, m_step;
    void OnEnter() override
    {
        // The method is static, so the step is logged whether or not a TutorialManager stands in
        // the scene.
        TutorialManager::LogTutorialEvent(m_event, m_step);
        Finish();
    }
    static const bool g_described;
};
const bool LogTutorialEvent::g_described =
    Describe<LogTutorialEvent>("LogTutorialEvent").Set<&LogTutorialEvent::m_event>("event").Set<&LogTutorialEvent::m_step>("step");

// Shows the player who has come home the next door that has opened to him, one at a time.
class CheckForHomeScreenTutorial : public GraphAction {
    void OnEnter() override
    {
        CheckForTutorial();
        Finish();
    }
    static void CheckForTutorial()
    {
        // StartLesson ends the lesson that runs, so a newly opened door has to wait for a later
        // check.
        if (TutorialManager::IsActive()) return;
        if (const auto city = BaseWidgetManager::Instance(); city && city->SelectedPlot() != -1) return; // is busy there
        if (PlayerData::GetBase()->StorageFullSuggestionPlot != -1) return;                              // is on his way
        const ClientTweakParams& tweaks = *ClientTweakParams::Instance();
        const int level = PlayerData::GetLevel();
        // The order is the priority: || stops at the first lesson that IsDue has started, and the
        // return keeps the scrapyard from being tried after it. Without that, a second StartLesson
        // would stop the first in the middle. When clans and the forge are both due, clans comes
        // now and the forge at a later check. The door is looked up only once the level is
        // reached.
        if (IsDue(eLesson::ClansUnlocked, level >= tweaks.m_clanUnlockPlayerLevel && IsDoorOpen("clans")) ||
            IsDue(eLesson::RaidsUnlocked, level >= tweaks.m_raidUnlockPlayerLevel && IsDoorOpen("raids")) ||
            IsDue(eLesson::ForgeUnlocked, CanHave(eBuildingType::forge)))
            return;
        IsDue(eLesson::ScrapyardUnlocked, CanHave(eBuildingType::scrapyard));
    }
    // More than a question: a due lesson is started here, and the answer tells the caller to look
    // no further. It stays due until EndGuide records it as done, so one that was stopped halfway
    // can be offered again.
    static bool IsDue(eLesson lesson, bool isUnlocked)
    {
        const bool isDue = isUnlocked && !PlayerData::GetTutorial()->IsLessonDone(lesson);
        if (isDue) TutorialManager::Instance()->StartLesson(lesson, true);
        return isDue;
    }
    // The stronghold's level alone isn't enough: there must also be a free builder or such a
    // building already. With the level reached, no builder free and no forge, the forge's lesson
    // waits.
    static bool CanHave(eBuildingType type)
    {
        const BaseData& base = *PlayerData::GetBase();
        return base.StrongholdLevel() >= BaseParams::Instance()->GetStrongholdLevelForTypeUnlock(type) &&
               (base.HasFreeBuilder() || base.GetBuilding(type, 0));
    }
    // Some are closed to everybody still: see UI/Home/Closed.
    static bool IsDoorOpen(const std::string& door)
    {
        // The first target of that name decides. When none has it, the door counts as closed, so
        // no lesson starts for a door that isn't there.
        const auto home = ZT::FEScreenManager::Instance()->FindLayer("HomeLayer");
        for (const auto& target : home->Owner().GetAllBelow<TutorialMaskTarget>(true))
            if (target->m_name == door) return !target->Owner().Find("Closed");
        return false;
    }
    static const bool g_described;
};
const bool CheckForHomeScreenTutorial::g_described = Describe<CheckForHomeScreenTutorial>("CheckForHomeScreenTutorial");
