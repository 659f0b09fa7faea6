#pragma once
// What the player has done so far: achievements, daily and weekly tasks, mission chests.
#include "engine/core/Event.h"

class FarmBuildingData;
class RosterHero;

class PlayerStats : public engine::Object {
public:
    engine::Event<> m_playerStatsUpdatedEvent;
    void Destroy() {}
    void UpdateTaskProgress(bool force) { (void)force; } // sends what was counted here

    // What counts towards tasks
    void OnFarmCollected(const FarmBuildingData& farm, int amount) { (void)farm, (void)amount; }
    void OnStartBuildingUpgrade(int plotIndex) { (void)plotIndex; }
    void OnCampaignMissionCompleted(int missionIndex, int count) { (void)missionIndex, (void)count; }
    void OnLevelupCrewMember(const RosterHero& hero, int levels) { (void)hero, (void)levels; }
};
