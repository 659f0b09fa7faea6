#pragma once
// Leads a new player through the game, lesson by lesson. There are no lessons yet, so none ever runs.
#include "foundation/scene/SceneSingleton.h"
#include "player/PlayerTutorial.h"

class TutorialManager : public ZT::SceneSingleton<TutorialManager> {
public:
    static bool IsActive() { return false; } // a lesson runs, or its last words still leave the screen
    bool IsControllingTileSwaps() const { return false; }
    bool CheckForLoginTutorial() { return false; } // whether a lesson leads on from the login
    void StartLesson(PlayerTutorial::eLesson lesson, bool isTutorial) { (void)lesson, (void)isTutorial; }
    void WaveFinished() {} // of a scripted battle

private:
    static const bool g_described;
};
