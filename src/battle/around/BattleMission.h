#pragma once
// The mission that a battle belongs to: it deals the tiles, and is told how each stage ends. Without one, all colours are as likely and no
// stage follows.
#include "battle/BattleEnums.h"
#include "foundation/Around.h"
#include "gamedata/clan/WarParams.h"
#include "gamedata/GameEnums.h"
#include <string>
#include <vector>

class BattleMission : public Around<BattleMission> {
public:
    virtual ~BattleMission() = default;

    virtual eMissionType GetMissionType() const { return eMissionType::Campaign; }
    virtual eMissionState GetState() const { return eMissionState::Active; }
    virtual std::string GetMissionId() const { return "(none)"; }
    virtual std::string GetScene() const { return {}; } // of the current stage
    virtual std::string GetTitanId() const { return "(none)"; }
    virtual bool AreBattleItemsEnabled() const { return false; }
    virtual bool CanCreateSpecialGems() const { return true; } // whether four and more in a row leave a bomb or gem
    virtual float GetPlayerDamageMultiplier() const { return 1; }
    virtual float GetEnemyDamageMultiplier() const { return 1; }

    // Its stages
    virtual int GetCurrentStageIndex() const { return 0; }
    virtual int GetStageCount() const { return 1; }
    virtual int GetNumEnemiesInStage(int) const { return 0; }
    virtual bool IsFinalStage() const { return true; }
    virtual bool IsSequentialMission(bool /*includeTutorial*/) const { return false; }
    virtual bool IsBoss(const std::string& /*enemyId*/) const { return false; } // of the current one

    // Tiles
    virtual eElement GetNextGem(int column); // the next that enters the column
    virtual eElement GetRandomTileColour();

    // The buff of a war's defenders
    virtual WarParams::eBuff GetWarBuff() const { return WarParams::eBuff::None; }
    virtual int GetWarBuffTurns() const { return 0; }
    virtual int GetWarBuffStrength() const { return 0; }

    // News
    virtual void EnemyDied(eElement) {}
    virtual void StageFinished(eMissionState, int /*enemiesKilled*/) {}
    virtual void QuitMission(bool /*submitResults*/) {}
};
