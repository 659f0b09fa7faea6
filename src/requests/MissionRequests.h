#pragma once
// Requests about missions. The server takes the fuel and gives the rewards. Those that end a mission read the battle's numbers when they are
// made, so that has to be before the battle is cleared away.
#include "gamedata/GameEnums.h"
#include "server/TransactionLogic.h"
#include <array>

struct MissionDefinition;

class StartLevelLogic : public TransactionLogic { // of the campaign
public:
    explicit StartLevelLogic(const std::string& missionName);
    std::string_view GetHandlerID() const override { return "startLevel"; }

protected:
    bool HandleResponse(const std::string&) override { return true; }
};

class StartQuestMissionLogic : public TransactionLogic {
public:
    StartQuestMissionLogic(int questId, int missionIndex);
    std::string_view GetHandlerID() const override { return "startQuestMission"; }

protected:
    bool HandleResponse(const std::string&) override { return true; }
};

// How a mission ended.
struct MissionResult {
    int m_resourceTotal = 0;
    int m_enemiesKilled = 0;
    std::array<int, 5> m_enemiesKilledByColour{}; // from Red to Yellow
    std::string m_teamId;                         // who fought; needs not be in the roster
    int m_waveIndex = 0, m_numWaves = 0;          // the stage in which it ended
    bool m_won = false;
};

class CompleteLevelLogic : public TransactionLogic { // of the campaign or beside it, won or lost
public:
    CompleteLevelLogic(const std::string& missionName, int missionIndex, const MissionResult& result);
    std::string_view GetHandlerID() const override { return "completeLevel"; }

protected:
    void GetData(ZT::DictWriter& writer) override;
    bool HandleResponse(const std::string& json) override;

private:
    engine::Value m_logData = engine::Value::NewObject();
};

class FinishQuestMissionLogic : public TransactionLogic { // won or lost
public:
    FinishQuestMissionLogic(int questId, int missionIndex, const MissionResult& result);
    std::string_view GetHandlerID() const override { return "finishQuestMission"; }

protected:
    void GetData(ZT::DictWriter& writer) override;
    bool HandleResponse(const std::string& json) override;

private:
    engine::Value m_logData = engine::Value::NewObject();
};

class AutoWinLevelLogic : public TransactionLogic { // by loot tickets, that many times
public:
    AutoWinLevelLogic(const MissionDefinition& missionDef, const std::string& teamId, int count);
    std::string_view GetHandlerID() const override { return "autoWinLevel"; }

protected:
    bool HandleResponse(const std::string&) override { return true; }
};

class QuitMissionLogic : public TransactionLogic {
public:
    explicit QuitMissionLogic(const std::string& missionName);
    QuitMissionLogic(int questId, int missionIndex);
    std::string_view GetHandlerID() const override { return "quitMission"; }

protected:
    bool HandleResponse(const std::string&) override { return true; }
};

class CollectStarChest : public TransactionLogic { // the next one of a district
public:
    explicit CollectStarChest(int districtIndex);
    std::string_view GetHandlerID() const override { return "collectStarChest"; }

protected:
    bool HandleResponse(const std::string&) override { return true; }
};

class UseFuelFlaskLogic : public TransactionLogic { // fills what it is for
public:
    explicit UseFuelFlaskLogic(eResourceType flaskType);
    std::string_view GetHandlerID() const override { return "useFuelFlask"; }

protected:
    bool HandleResponse(const std::string&) override { return true; }
};
