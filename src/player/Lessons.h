#pragma once
// The lessons that lead a new player through the game, as everybody else sees them. Without a tutorial there are none.
#include "foundation/Around.h"
#include "player/PlayerTutorial.h"
#include <string>

class Lessons : public Around<Lessons> {
public:
    using eLesson = PlayerTutorial::eLesson;
    virtual ~Lessons() = default;

    virtual bool HasLessons() const { return false; }
    virtual bool IsLessonRunning() const { return false; } // or its last words still leave the screen
    virtual bool IsControllingTileSwaps() const { return false; }
    virtual bool CheckForLoginTutorial() { return false; }           // whether a lesson leads on from the login
    virtual void StartLesson(eLesson) {}                             // ends the one that runs
    virtual void SetMissingColour(const std::string& /*colours*/) {} // which the next lesson names
    virtual void WaveFinished() {}                                   // of a scripted battle
    virtual void Deactivate() {}                                     // ends the lesson that runs; it will come again
};
