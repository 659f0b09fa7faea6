#pragma once
// Moves one field of a component to a value over some time, and ends with its target.
//
//     m_moves.push_back(Tween::Move(tile.GetTransform(), place, 0.2f, &OutQuad));
//     Tween::Scale(tile.GetTransform(), {1.25f, 1.25f, 1.25f}, 0.2f, &OutQuad, 6);    there and back, three times
#include "engine/core/Transform.h"
#include <functional>
#include <memory>

namespace engine {

struct Field;

inline float OutQuad(float t) { return t * (2 - t); }
inline float OutSine(float t) { return std::sin(t * 1.5707964f); }

class Tween {
public:
    using Easing = std::function<float(float)>; // from 0..1 to the share of the way
    static constexpr int ENDLESS = -1;

    Tween() = default;
    // Each loop goes one way, in turn there and back. All times are game time: whoever waits as long finds the tween at its end.
    static Tween Move(Transform& target, Vector3 localPosition, float seconds, Easing easing, int loops = 1);
    static Tween Scale(Transform& target, Vector3 localScale, float seconds, Easing easing, int loops = 1);
    static Tween Colour(Component& target, Color color, float seconds, Easing easing, int loops = 1); // its field "color"
    bool IsRunning() const;
    void Stop(); // where it is

private:
    struct Run;
    friend class Tweens;
    static Tween Start(Component& target, const Field& field, const float* to, float seconds, Easing easing, int loops);
    std::weak_ptr<Run> m_run;
};

}
