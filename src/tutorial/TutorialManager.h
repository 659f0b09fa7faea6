#pragma once
// Leads a new player through the game, lesson by lesson. There are no lessons yet, so none ever runs.
#include "battle/around/BattleLessons.h"
#include "foundation/scene/SceneSingleton.h"
#include "player/PlayerTutorial.h"
#include <array>

class TutorialManager : public ZT::SceneSingleton<TutorialManager>, public BattleLessons {
public:
    using eLesson = PlayerTutorial::eLesson;
    // What every new player goes through, in this order.
    static constexpr std::array COMPULSORY_LESSONS{
        eLesson::FirstMission,  eLesson::SecondMission, eLesson::PlayerName,        eLesson::BaseBuilding,
        eLesson::Summon,        eLesson::ThirdMission,  eLesson::UpgradeStronghold, eLesson::BuildTrainingCamp,
        eLesson::FourthMission, eLesson::TrainHero,     eLesson::EpicSummon,        eLesson::EquipNewHero,
        eLesson::LevelUpHero,   eLesson::CampaignFour,  eLesson::CampaignFive,      eLesson::Epilogue};

    static bool IsActive() { return false; } // a lesson runs, or its last words still leave the screen
    bool IsControllingTileSwaps() const { return false; }
    bool CheckForLoginTutorial() { return false; } // whether a lesson leads on from the login
    void StartLesson(PlayerTutorial::eLesson lesson, bool isTutorial) { (void)lesson, (void)isTutorial; }
    void WaveFinished() {} // of a scripted battle

    // Those that begin within a battle
    bool HasLessons() const override { return false; }
    bool IsLessonRunning() const override { return IsActive(); }
    void StartLesson(PlayerTutorial::eLesson lesson) override { StartLesson(lesson, true); }

    void Awake() override;

private:
    static const bool g_described;
};
