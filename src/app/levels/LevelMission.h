#pragma once
// The mission as the levels of the game see it. Without one there is nothing to load and nowhere to fight.
#include "engine/core/Event.h"
#include "foundation/Around.h"

class LevelMission : public Around<LevelMission> {
public:
    virtual ~LevelMission() = default;

    virtual int ShownDistrict() const { return -1; }                            // on the map; -1 for none
    virtual void PrepareForNextStage(engine::Action<> callback) { callback(); } // loads what it needs

    // Another level comes
    virtual void LeaveStage() {}
    virtual void StopLoading() {}
};
