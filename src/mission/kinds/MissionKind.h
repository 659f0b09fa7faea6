#pragma once
// What one kind of mission does in its own way: how it begins, its stages, how it ends, how it is quit, where that leads, and what its team
// may take along. MissionController makes one for each mission that is played, keeps what all have in common, and asks it.
#include "engine/core/Event.h"
#include "engine/core/Value.h"
#include "mission/PlayedMission.h"
#include "player/PlayerResources.h"
#include "player/roster/RosterData.h"
#include <memory>
#include <vector>

class BattleActorData;
class MissionController;
struct BattleReport;

// What the player may do before a battle, and what it costs.
struct TeamRules {
    PlayerResources::eFuelType m_fuelType = PlayerResources::eFuelType::campaign_fuel;
    int m_fuelCost = 0;
    bool m_allowsItems = false;
    const char* m_lootTickets = "wrong_mode"; // or "available", or "mission_incomplete": whether they can win it
};

// What its screens show besides the battle. Nobody leaves by himself before the lessons are over, unless he always can.
struct MissionScreens {
    enum class eResults { BATTLE, CAMPAIGN, QUEST };
    eResults m_results = eResults::BATTLE; // what they tell about
    bool m_countsResources = false;        // the HUD does, as they are won
    bool m_autoplay = false, m_alwaysQuit = false;
    bool m_hudAutoplay = false, m_hudAlwaysQuit = false; // the HUD's own buttons
};

class MissionKind {
public:
    virtual ~MissionKind() = default;
    virtual eMissionType Type() const = 0;
    virtual MissionScreens GetScreens() const { return {}; }

    // Before the battle
    virtual TeamRules GetTeamRules() const { return {.m_allowsItems = AllowsItems()}; }
    virtual bool AllowsItems() const { return false; }
    virtual void Begin(const RosterData::Team& /*team*/, engine::Action<> hasBegun) { hasBegun(); } // who can't any more is told why

    // Its stages
    virtual bool IsSequential(bool /*includeTutorial*/) const { return false; } // they are played one after the other
    virtual const MissionStage& Stage() const;
    virtual std::string StageName() const; // for developers
    virtual void RequestAssets() const;    // of those who are met from this stage on
    virtual void SetupStage() = 0;         // tells the battle who is met

    // The end of a stage, and leaving in the middle of one
    virtual void StageFinished(eMissionState state) = 0;
    virtual bool CanQuit() const { return true; }
    virtual void Quit(bool /*submitResults*/) {}

protected:
    using EnemyRecords = std::vector<std::shared_ptr<BattleActorData>>;
    explicit MissionKind(MissionController& controller);
    EnemyRecords GetEnemyData() const { return GetEnemyData(Stage().m_enemies); }
    static EnemyRecords GetEnemyData(const std::vector<MissionEnemy>& enemies);
    void GoToNextStage(); // its graph leads there
    BattleReport EndMission(eMissionState state);
    engine::Value Describe(const BattleReport& report) const; // for the analytics

    MissionController& m_controller;
    PlayedMission& m_played;
};
