/*
 * Runs the lessons as tasks, one at a time, and links the compulsory ones into a chain.
 * CheckForLoginTutorial picks the first that isn't done, StartLesson launches Run, Run awaits the
 * lesson's routine, and EndGuide records it and starts the next or gives the screen back to the
 * player. Update watches from outside for a lesson that has got stuck at home. They share
 * m_guideTask, which is empty when no lesson runs, and m_currentLesson with m_starts, which tell
 * what was started last and how often in a row.
 */
#include "tutorial/TutorialManager.h"
#include "app/GameManager.h"
#include "battle/rules/GameplayTracker.h"
#include "device/FramerateTracker.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "foundation/Debug.h"
#include "mission/screens/CutSceneScreen.h"
#include "player/base/BaseData.h"
#include "player/PlayerTutorial.h"
#include "report/Analytics.h"
#include "ui/flow/FEFlowController.h"
#include "ui/screens/FEScreenManager.h"

void TutorialManager::Awake()
{
    SceneSingleton::Awake();
    Provide(this);
    // Has to come before the first lesson starts: Run passes over a lesson without a routine, and
    // EndGuide would then record it as done though nothing was shown.
    RegisterLessons();
}

void TutorialManager::RegisterLessons()
{
    using enum eLesson;
    // Where a lesson stands here has no meaning, as the map sorts by key; the order of the chain
    // comes from COMPULSORY_LESSONS. A new lesson needs its entry here, or it ends as soon as it
    // is run.
    m_lessonRoutines = {{FirstMission, &TutorialManager::FirstMission},
                        {SecondMission, &TutorialManager::SecondMission},
                        {PlayerName, &TutorialManager::PlayerName},
                        {BaseBuilding, &TutorialManager::BaseBuilding},
                        {Summon, &TutorialManager::Summon},
                        {ThirdMission, &TutorialManager::ThirdMission},
                        {UpgradeStronghold, &TutorialManager::UpgradeStronghold},
                        {BuildTrainingCamp, &TutorialManager::BuildTrainingCamp},
                        {FourthMission, &TutorialManager::FourthMission},
                        {TrainHero, &TutorialManager::TrainHero},
                        {EpicSummon, &TutorialManager::EpicSummon},
                        {EquipNewHero, &TutorialManager::EquipNewHero},
                        {LevelUpHero, &TutorialManager::LevelUpHero},
                        {CampaignFour, &TutorialManager::CampaignFour},
                        {CampaignFive, &TutorialManager::CampaignFive},
                        {Epilogue, &TutorialManager::Epilogue},
                        {AimSpecial, &TutorialManager::AimSpecial},
                        {UseBattleItem, &TutorialManager::UseBattleItem},
                        {ExplainMissingHeroColour, &TutorialManager::ExplainMissingHeroColour},
                        {EquipBattleItem, &TutorialManager::EquipBattleItem},
                        {EquipCar, &TutorialManager::EquipCar},
                        {InstallCarBuff, &TutorialManager::InstallCarBuff},
                        {ClansUnlocked, &TutorialManager::ClansUnlocked},
                        {RaidsUnlocked, &TutorialManager::RaidsUnlocked},
                        {ForgeUnlocked, &TutorialManager::ForgeUnlocked},
                        {ScrapyardUnlocked, &TutorialManager::ScrapyardUnlocked}};
}

bool TutorialManager::IsActive()
{
    const auto tutorial = Instance();
    return tutorial && (tutorial->m_guideTask || IsWaitingForTransitionFrom(TutorialScreen::SCREEN_NAME));
}

// The chain

bool TutorialManager::CheckForLoginTutorial()
{
    // Stopped first, so that what the lesson puts back on its way out comes before the resets
    // below and can't overwrite them.
    StopLesson();
    m_isControllingTileSwaps = false;
    BaseData& base = *PlayerData::GetBase();
    base.ForcePlayerToSkipBuildingTime = false;
    const auto next = std::ranges::find_if(COMPULSORY_LESSONS, [](eLesson one) { return !PlayerData::GetTutorial()->IsLessonDone(one); });
    if (next != COMPULSORY_LESSONS.end()) StartLesson(*next, true);
    // Collecting and upgrading stay hidden while the chain runs; EndGuide shows them again when no
    // lesson follows.
    base.HideCollectAndUpgrade = bool(m_guideTask);
    return bool(m_guideTask);
}

void TutorialManager::StartLesson(eLesson target, bool tutorial)
{
    if (target == eLesson::WarnNonRainbowTeam) return; // is only a warning
    TutorialScreen::Instance();
    m_isTutorial = tutorial;
    StopLesson();
    // Counts starts of the same lesson in a row, and so has to be worked out before
    // m_currentLesson changes. A lesson started, then begun again twice, stands at 3; another one
    // sets it back to 1. Update relies on this to give up in the end.
    m_starts = m_currentLesson == target ? m_starts + 1 : 1;
    m_currentLesson = target;
    StartTask(m_guideTask, Run(target));
    if (!tutorial) return;
    if (const auto framerate = FramerateTracker::Instance()) framerate->Begin();
    if (const auto gameplay = GameplayTracker::Instance()) gameplay->Reset();
}

// Records nothing, so a stopped lesson is still due and the next login can begin it again.
void TutorialManager::StopLesson()
{
    Stop(m_guideTask);
    Stop(m_messageTask);
}

void TutorialManager::Deactivate()
{
    StopLesson();
    if (TutorialScreen::IsShown() && TutorialScreen::Instance()->ClickMode != TutorialScreen::eClickMode::Normal) ClearOverlay();
}

// Whatever a lesson misses, the player is never kept from going on.
engine::Task TutorialManager::Run(eLesson lesson)
{
    try {
        if (const auto routine = m_lessonRoutines.find(lesson); routine != m_lessonRoutines.end()) co_await (this->*routine->second)();
    } catch (const std::exception& fault) {
        Debug::LogErrorFormat("The lesson {} can't go on: {}", engine::EnumText(lesson), fault.what());
    }
    // Reached after a fault as well as after a normal end, so a lesson that failed is also
    // recorded as done and can't hold up the chain.
    EndGuide(lesson);
}

void TutorialManager::EndGuide(eLesson lesson)
{
    // EndGuide is usually called from within this very task. If the handle still held it,
    // StartNext would reach StopLesson and stop the task that is calling. The empty handle also
    // lets the check after StartNext tell whether a new lesson has begun.
    m_guideTask = {}; // it runs on to its end
    // Must come before StartNext, which begins its search at this lesson and would otherwise start
    // it again.
    PlayerData::GetTutorial()->SetTutorialDone(lesson);
    // Read before StartNext, because StartLesson sets m_isTutorial anew for the next lesson.
    if (const auto framerate = FramerateTracker::Instance(); framerate && m_isTutorial) {
        framerate->End();
        framerate->SendAnalytics();
    }
    StartNext(m_currentLesson);
    if (m_guideTask) return;
    PlayerData::GetBase()->HideCollectAndUpgrade = false;
    if (TutorialScreen::IsShown()) ClearOverlay();
    LeadBack();
}

void TutorialManager::StartNext(eLesson after)
{
    // Begins at the lesson just ended and passes over those already done: after A, with B done and
    // C not, C starts. A lesson outside the chain isn't found, so nothing follows it.
    auto next = std::ranges::find(COMPULSORY_LESSONS, after);
    while (next != COMPULSORY_LESSONS.end() && PlayerData::GetTutorial()->IsLessonDone(*next)) ++next;
    if (next != COMPULSORY_LESSONS.end()) StartLesson(*next, true);
}

// A lesson may end on a scene that only the next one would have left.
void TutorialManager::LeadBack()
{
    if (const auto home = HomeScreen::Loaded()) home->SetAllButtonsEnabled();
    const auto cutscene = CutSceneScreen::Loaded();
    // Leads away only from a cutscene that has finished playing and is still on the screen stack;
    // otherwise the player stays where he is.
    if (!cutscene || cutscene->IsPlaying() || !ZT::FEScreenManager::Instance()->IsScreenOnDirtyStack("CutSceneScreen")) return;
    const bool isHome = GameManager::Instance()->CurrentLevel() == GameManager::eLevel::FRONTEND;
    Lead(isHome ? "ON_BACK" : "ON_LOAD_FRONTEND");
}

// Who has come home another way than the lesson meant, and sees nothing that he could do, begins it again. When that doesn't help, it is over.
void TutorialManager::Update()
{
    constexpr double PATIENCE = 4; // seconds
    constexpr int MOST_STARTS = 3;
    const double now = engine::World::Current().GetClock().RealTime();
    const auto screens = ZT::FEScreenManager::Instance();
    // The mark moves along with the clock unless a lesson runs while the home screen is at rest.
    // Only that state lets the time add up: from a mark at 10, something happens once the clock is
    // past 14.
    if (!m_guideTask || !screens || !screens->IsAtScreen("HomeScreen") || screens->IsTransitioning())
        m_homeSince = now;
    else if (now > m_homeSince + PATIENCE && m_starts < MOST_STARTS)
        StartLesson(m_currentLesson, m_isTutorial);
    else if (now > m_homeSince + PATIENCE) {
        // EndGuide only lets go of the handle. Called from outside the task, as here, it needs the
        // lesson stopped first, or that would run on beside the next one.
        StopLesson();
        EndGuide();
    }
}

// Small things

void TutorialManager::SetMissingColour(const std::string& colours) { TutorialScreen::Instance()->SetVariable("missing_colour", colours); }

void TutorialManager::TriggerTutorialEvent(const std::string& eventName)
{
    // The entry is taken out before it runs, so it runs once and may leave a new one under the
    // same name. An event that no lesson waits for does nothing.
    if (const auto action = m_events.extract(eventName)) action.mapped()();
}

void TutorialManager::LogTutorialEvent(const std::string& eventName, const std::string& step)
{
    Analytics::Log(eventName, engine::Value::NewObject({{"step", step}}));
}

const bool TutorialManager::g_described = engine::Describe<TutorialManager>("TutorialManager");
