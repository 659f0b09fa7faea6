#pragma once
// The road of trophies: a chest for each tier and the bounties between them, and a car that stands where the player has got to. When that has
// changed since the last look, the car drives there before the player's eyes.
#include "engine/core/Component.h"
#include "gamedata/clan/RaidParams.h"
#include "ui/dd/Variables.h"
#include <vector>

namespace engine {
class Graph;
class RectTransform;
}

// A prize at the road. Its graph shows by "state" whether it is the one that counts now, still ahead or behind.
class RaidTrophyRoadItem : public engine::Component {
public:
    enum class eState { CURRENT, LOCKED, PASSED };
    int Tier = 0;

    void Init(int thisTier, int currentTier, int trophyTarget, float x); // x along the road, from 0 to 1
    void UpdateState(int newTier);
    engine::Vector2 GetAnchorPosition() const;
    eState GetState(int tier) const; // while that tier is the current one

protected:
    engine::Ref<ZT::Variables> m_dd;

private:
    eState m_state = eState::LOCKED;
    engine::Ref<engine::Graph> m_fsm;
    static const bool g_described;
};
ENUM_NAMES(RaidTrophyRoadItem::eState, CURRENT, LOCKED, PASSED)

class RaidTrophyRoadChest : public RaidTrophyRoadItem {
public:
    void Init(int level, const RaidParams::RewardTierDefinition& tier, int currentTier, float x);

private:
    static const bool g_described;
};

class RaidTrophyRoadBounty : public RaidTrophyRoadItem {
public:
    void Init(int tierLevel, const RaidParams::BountyTierDefinition& tier, int currentTier, float x);

private:
    static const bool g_described;
};

class RaidTrophyRoadWidget : public engine::Component {
public:
    void Init();                                // from what was shown last to what the player has now
    void Init(int trophies, int targetTropies); // from one number to another

private:
    using Vector2 = engine::Vector2;
    template <class T>
    void CreateItems(std::vector<engine::Ref<T>>& items, const engine::Ref<engine::SceneObject>& original, size_t count) const;
    void Measure();
    void PlaceOnRoad(engine::RectTransform& item, Vector2 anchor) const;
    void MoveRoad(float x) const;
    Vector2 GetTrophyAnchorPosition(int trophies) const;
    float GetRoadPosition(int chestTier) const;
    engine::Task UpdateProgress(int trophies, int targetTropies);
    void ShowCount(int trophies, int& chestTier, int& bountyTier);

    engine::Ref<engine::RectTransform> m_road, m_progressArrow;
    engine::Ref<engine::SceneObject> m_chestTemplate, m_bountyTemplate;
    float m_animationStartDelay = 1; // seconds after the screen has come in
    std::vector<engine::Ref<RaidTrophyRoadChest>> m_chests;
    std::vector<engine::Ref<RaidTrophyRoadBounty>> m_bounties;
    engine::Ref<ZT::Variables> m_dd;
    engine::TaskHandle m_progress;
    float m_screenWidth = 0, m_chestWidth = 0, m_roadWidth = 0, m_segmentWidth = 0;
    static const bool g_described;
};
