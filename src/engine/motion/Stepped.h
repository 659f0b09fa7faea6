#pragma once
// A value that moves at fixed steps and is seen smoothly in each frame: on its way between the last two steps, so one step late.
//
//     void FixedUpdate() override { m_distance.Move(m_distance.Last() + m_speed * step); }
//     void Update() override { Place(m_distance.Seen()); }
//
// A value of a type of one's own has a function Lerp(from, to, t) beside it.
#include "engine/core/World.h"
#include <algorithm>
#include <utility>

namespace engine {

template <class T> class Stepped {
public:
    const T& Last() const { return m_to; } // of the latest step
    void Move(T value)                     // at each fixed step in which it moves
    {
        m_from = std::exchange(m_to, std::move(value));
        m_steppedAt = World::Current().GetClock().FixedTime();
    }
    void Jump(T value) { m_from = m_to = std::move(value); } // nothing is seen on the way
    T Seen() const
    {
        const Clock& clock = World::Current().GetClock();
        const double share = clock.FixedStep() > 0 ? (clock.Time() - m_steppedAt) / clock.FixedStep() : 1;
        return Lerp(m_from, m_to, float(std::clamp(share, 0., 1.)));
    }

private:
    T m_from{}, m_to{};
    double m_steppedAt = 0;
};

}
