#pragma once
// A component that moves things on its own: it is stepped each frame, after the updates, for as long as it is at work. Idle ones cost
// nothing.
#include "engine/core/Component.h"

namespace engine {

enum class eMoving : uint8_t { Clips, Animators, Timelines, NUM }; // the later have the last word on what several move

class Moving {
public:
    virtual ~Moving() = default;

protected:
    void StartMoving(const Component& self, eMoving kind);
    virtual bool Step(float seconds) = 0; // false: it is idle from now on

private:
    friend class MovingList;
    bool m_isListed = false;
};

}
