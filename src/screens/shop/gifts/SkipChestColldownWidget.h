#pragma once
// Beside a mission chest that rests: what it costs to wake it now. It closes when the chest wakes, or when the player selects anything else.
#include "engine/core/Event.h"
#include "engine/core/SceneObject.h"
#include "player/goals/PlayerStats.h"

namespace ZT {
class Variables;
}

class SkipChestColldownWidget : public engine::Component {
public:
    using Callback = engine::Action<int>; // gets the gems

    void OnShow(PlayerStats::MissionChest::eType chest, Callback skipCallback);
    void OnSkipClicked();

    void Awake() override;
    void Update() override;

private:
    void OnTransitionInStarted() { Owner().SetActive(false); }
    void Populate();
    PlayerStats::MissionChest::eType m_chest = PlayerStats::MissionChest::eType::hero_chest;
    Callback m_skipCallback;
    engine::Ref<ZT::Variables> m_dd;
    engine::Ref<engine::SceneObject> m_selection; // when it opened
    int m_gems = 0;                               // that it shows
    static const bool g_described;
};
