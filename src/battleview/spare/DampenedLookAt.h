#pragma once
// Turns to its target slowly while that stays near its point of the picture, and at once before it gets far from there. Places in the
// picture are shares of its size, from the top left.
#include "battleview/cameras/behaviours/TargetBehaviour.h"

namespace ZT::CameraManager {

class DampenedLookAt : public TargetBehaviour {
public:
    float m_HorizontalDamping = 0.5f, m_VerticalDamping = 0.5f; // seconds until a hundredth of an error is left
    float m_ScreenX = 0.5f, m_ScreenY = 0.5f;                   // where the target belongs
    float m_DeadZoneWidth = 0.1f, m_DeadZoneHeight = 0.1f;      // within it nothing is corrected
    float m_SoftZoneWidth = 0.8f, m_SoftZoneHeight = 0.8f;      // beyond it, all at once
    float m_BiasX = 0, m_BiasY = 0;                             // moves the soft zone, in shares of what it is larger by

    engine::Rect SoftGuideRect() const; // the dead zone
    engine::Rect HardGuideRect() const; // the soft zone
    // For whoever arranges a picture. Neither zone leaves the other's way: the soft one always holds the dead one.
    void SetSoftGuideRect(const engine::Rect& rect);
    void SetHardGuideRect(const engine::Rect& rect);

private:
    void Follow(VirtualCamera& camera, float seconds) override;
    static const bool g_described;
};

}
