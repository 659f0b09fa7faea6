#pragma once
// The tutorial's lessons that begin within a battle. Without a tutorial there are none.
#include "battle/around/Around.h"
#include "player/PlayerTutorial.h"
#include <string>

class BattleLessons : public Around<BattleLessons> {
public:
    virtual ~BattleLessons() = default;

    virtual bool HasLessons() const { return false; }
    virtual bool IsLessonRunning() const { return false; }
    virtual void StartLesson(PlayerTutorial::eLesson) {}
    virtual void SetMissingColour(const std::string& /*colours*/) {} // which the next lesson names
};
