#pragma once
// Leads a new player through the game, lesson by lesson. Sixteen of them every newcomer goes through, in a fixed order, from the first login
// on; the others come when their moment does. One runs at a time, and the server remembers which are done.
//
// A lesson is a task that reads like a script: lessons/ has a file for each family of them. What they are written with stands below:
//
//     Highlight("HomeLayer", "summon_free");
//     co_await Arrival("SummonSelectScreen");
//
// Whatever a step changes for a while it puts back with an AtEnd: so it is back too when the lesson is stopped in the middle.
#include "engine/core/SceneObject.h"
#include "foundation/scene/SceneSingleton.h"
#include "gamedata/GameEnums.h"
#include "gamedata/ResourceCollection.h"
#include "player/Lessons.h"
#include "player/roster/RosterData.h"
#include "screens/home/HomeScreen.h"
#include "tutorial/AtEnd.h"
#include "tutorial/TutorialScreen.h"
#include <array>
#include <map>
#include <optional>

class TutorialManager : public ZT::SceneSingleton<TutorialManager>, public Lessons {
public:
    using eButton = HomeScreen::eButton;
    static constexpr auto& COMPULSORY_LESSONS = PlayerTutorial::COMPULSORY_LESSONS;

    static bool IsActive();                          // a lesson runs, or its last words still leave the screen
    void StartLesson(eLesson target, bool tutorial); // ends the one that runs
    void EndGuide(eLesson lesson);                   // it is done, and the next one that is due begins
    void EndGuide() { EndGuide(m_currentLesson); }
    void TriggerTutorialEvent(const std::string& eventName); // runs what a lesson has left for it, once
    static void LogTutorialEvent(const std::string& eventName, const std::string& step);

    // Lessons
    bool HasLessons() const override { return true; }
    bool IsLessonRunning() const override { return IsActive(); }
    bool IsControllingTileSwaps() const override { return m_isControllingTileSwaps; }
    bool CheckForLoginTutorial() override;
    void StartLesson(eLesson lesson) override { StartLesson(lesson, true); }
    void SetMissingColour(const std::string& colours) override;
    void WaveFinished() override { m_waveInProgress = false; }
    void Deactivate() override;

    // Pointing at what has a TutorialMaskTarget of that name, with a message or none. False when there is no such thing: then nothing is lit.
    bool InitTarget(const engine::SceneObject& root, const std::string& targetName, const std::string& uiState, float highlightScale = 1,
                    bool exitOnPress = false);
    bool InitTarget(const engine::SceneObject& root, const std::vector<std::string>& targetNames, const std::string& uiState,
                    float highlightScale = 1, bool exitOnPress = false); // as one area
    bool InitPath(engine::SceneObject& root, const std::string& targetPath, const std::string& uiState, float highlightScale = 1,
                  bool exitOnPress = false);
    bool Highlight(const std::string& layer, const std::string& targetName, const std::string& message = {})
    {
        return Highlight(layer, std::vector{targetName}, message);
    }
    bool Highlight(const std::string& layer, const std::vector<std::string>& targetNames, const std::string& message);
    static void BlockInput() { TutorialScreen::Instance()->InitBlocking(); }
    static void ClearOverlay() { TutorialScreen::Instance()->Deactivate(false); }

    void TestHighlight() { TestCells({"1-2"}); } // for developers, on a battle's board
    void TestHighlight2() { TestCells({"2-2"}); }
    void TestHighlight3() { TestCells({"1-2", "2-2"}); }

    // Screens
    static void Lead(std::string_view flowEvent);                          // away from wherever the player is
    static bool IsWaitingForTransitionTo(const std::string& screenName);   // it isn't there and at rest yet
    static bool IsWaitingForTransitionFrom(const std::string& screenName); // it isn't gone yet
    static bool IsFrontendThere();                                         // and loads nothing any more
    static bool IsTutorialScreenActive();                                  // a message is still read, or something moves
    static auto Arrival(std::string screen)
    {
        return engine::Until([screen = std::move(screen)] { return !IsWaitingForTransitionTo(screen); });
    }
    static auto Departure(std::string screen)
    {
        return engine::Until([screen = std::move(screen)] { return !IsWaitingForTransitionFrom(screen); });
    }
    static auto Dismissal() // of a message
    {
        return engine::Until([] { return !IsTutorialScreenActive(); });
    }

    void Awake() override;
    void Update() override;

private:
    using Task = engine::Task;
    using Buttons = std::vector<eButton>;
    static const bool g_described;

    // The chain
    void RegisterLessons();
    void StopLesson();
    Task Run(eLesson lesson);
    void StartNext(eLesson after);
    void LeadBack();

    bool Init(std::vector<TutorialScreen::Target> targets, std::vector<TutorialScreen::Picture> images, const std::string& uiState,
              float highlightScale, bool exitOnPress) const;

    void TestCells(const std::vector<std::string>& cells);

    struct WayMark { // a hand beside the way on, which may also be left aside
        WayMark(const std::string& layer, const std::string& targetName);
        ~WayMark();
        engine::Ref<engine::SceneObject> m_hand;
    };

    // Steps that take time
    Task WaitForCutscene(std::string cutscene); // with nothing behind it
    Task WaitForCutsceneOverlay(std::string cutscene, bool remove);
    Task WaitForFrontend(std::optional<Buttons> homeScreenButtons, std::string cutscene, bool dismiss); // only these doors are open then
    Task ShowMessage(std::string message);                                                              // until it is tapped away
    Task PauseTimeForMessage(std::string message);
    Task GuideToCampaignMission(int missionIndex, bool guideFromHome);
    Task GuideToDistrict();
    Task LetLookAround(std::string screen, std::string wayOn, std::string layer, std::string target); // until he goes there

    // In a battle. Cells count from the upper left one.
    Task WaitForGemAction(int x1, int y1, int x2, int y2, std::string tutorialState, std::string midmatchTutorialState = {});
    Task Wave(); // until it is beaten, with all swaps free
    static void CallWave();
    static bool IsWaveThere(); // it is announced and comes down the road first
    static void AllowAllSwaps();
    static void QueueEnemyDamage(int enemyIndex, int numHits, float minPercent, float maxPercent, bool tile = true); // of its whole health
    static void QueueHeroDamage(int playerIndex, float minPercent, float maxPercent);
    static RosterData::Heroes TutorialHeroes(); // who fight the first battle
    static RosterData::Cars TutorialCars();

    void OnExit() { m_hasLeft = true; }
    template <class Screen> Task ExitOf() // the way on from it is the lesson's, once
    {
        const AtEnd givenBack([] {
            if (const auto screen = Screen::Loaded()) screen->OverrideExitAction({});
        });
        m_hasLeft = false;
        Screen::Instance()->OverrideExitAction({this, &TutorialManager::OnExit});
        co_await engine::Until([this] { return m_hasLeft; });
    }

    // lessons/FirstBattle.cpp
    Task FirstMission();
    Task SecondMission();
    Task NextScriptedWave(std::vector<std::string> board);

    // lessons/Base.cpp
    Task BaseBuilding();
    Task UpgradeStronghold();
    Task BuildTrainingCamp();
    Task TrainHero();
    Task ScrollToPlot(int plot);
    Task CreateNewBuilding(eBuildingType type, std::string plotMessage, std::string option, ResourceCollection cost);
    Task ProduceFirstItem(eBuildingType type, std::string action, std::string message, bool free);

    // lessons/Summons.cpp
    Task Summon();
    Task EpicSummon();
    Task MakeSummon(std::string summon); // from the home screen until everybody was met

    // lessons/Crew.cpp
    Task PlayerName();
    Task LevelUpHero();
    Task Epilogue();
    Task PlayerNameSub(); // asks for a name when there is none yet
    Task ChooseTeachers(RosterData::HeroPtr pupil, int count);

    // lessons/Missions.cpp
    Task ThirdMission();
    Task FourthMission();
    Task EquipNewHero();
    Task CampaignFour();
    Task CampaignFive();
    Task GoToTutorialMission(int missionIndex, std::string cutscene);
    Task GoToTeam(int mission, bool isAtHome);
    Task TakeNewHeroAlong();
    Task FightUntilWon(int mission, std::vector<std::string> board, bool hasHealer);
    Task UseHealer();
    Task WaitForSpecial(size_t place, std::string message); // until the hero there has fired it
    Task ComeHome();
    static void ShowResultButtons();

    // lessons/Hints.cpp
    Task AimSpecial();
    Task UseBattleItem();
    Task ExplainMissingHeroColour();

    // lessons/Equipment.cpp
    Task EquipBattleItem();
    Task EquipCar();
    Task InstallCarBuff();

    // lessons/Unlocks.cpp
    Task ClansUnlocked();
    Task RaidsUnlocked();
    Task ForgeUnlocked();
    Task ScrapyardUnlocked();

    std::map<eLesson, Task (TutorialManager::*)()> m_lessonRoutines;
    std::map<std::string, engine::Action<>> m_events;
    eLesson m_currentLesson = eLesson::FirstMission;
    engine::TaskHandle m_guideTask;   // the lesson that runs
    engine::TaskHandle m_messageTask; // what a hit has to say meanwhile
    bool m_isTutorial = false, m_isControllingTileSwaps = false, m_waveInProgress = false, m_hasLeft = false;
    int m_starts = 0;       // of the current lesson, one after the other
    double m_homeSince = 0; // that the player stands there and nothing is shown to him
};
