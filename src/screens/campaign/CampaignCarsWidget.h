#pragma once
// The player's attack team on the road to the next mission, each hero in their car.
#include "engine/core/Vectors.h"
#include "engine/ui/canvas/RectTransform.h"
#include <string>
#include <vector>

namespace ZT {
class TweenAlpha;
class TweenAnchoredPosition;
}

class CampaignCarsWidget : public engine::Component {
public:
    void Init(engine::Vector2 from, engine::Vector2 to); // the ends of the road
    void Animate();                                      // they drive in
    static bool AreAllLoaded(const std::vector<std::string>& models);

private:
    void FindParts();
    void TurnAlong(engine::Vector2 way);
    engine::Task SpawnCars(std::vector<std::string> models);
    engine::Ref<engine::Transform> m_rotationNode, m_carParent;
    engine::Vector3 m_spacing{-330, 0, 0};
    float m_lane = 0; // how far every other car stands on the right, and the rest on the left
    engine::Ref<engine::RectTransform> m_rect;
    engine::Ref<ZT::TweenAnchoredPosition> m_tween;
    engine::Vector2 m_tweenDist{}; // where they come from, for a road that leads up
    engine::Ref<ZT::TweenAlpha> m_fadeTween;
    engine::TaskHandle m_spawning; // runs on the campaign screen
    static const bool g_described;
};
