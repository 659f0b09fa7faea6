#pragma once
// Leads a new player through the game, lesson by lesson. There are no lessons yet, so none ever runs.
#include "foundation/scene/SceneSingleton.h"
#include "player/Lessons.h"

class TutorialManager : public ZT::SceneSingleton<TutorialManager>, public Lessons {
public:
    static constexpr auto& COMPULSORY_LESSONS = PlayerTutorial::COMPULSORY_LESSONS;

    static bool IsActive() { return false; } // a lesson runs, or its last words still leave the screen
    void StartLesson(eLesson lesson, bool isTutorial) { (void)lesson, (void)isTutorial; }

    bool IsLessonRunning() const override { return IsActive(); }
    void StartLesson(eLesson lesson) override { StartLesson(lesson, true); }

    void Awake() override;

private:
    static const bool g_described;
};
