#pragma once
// Requests about missions. The server takes the fuel and gives the rewards.
#include "gamedata/GameEnums.h"
#include "server/TransactionLogic.h"

struct BattleReport;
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

class CompleteLevelLogic : public TransactionLogic { // of the campaign or beside it, won or lost
public:
    CompleteLevelLogic(const std::string& missionName, int missionIndex, const BattleReport& report);
    std::string_view GetHandlerID() const override { return "completeLevel"; }

protected:
    void GetData(ZT::DictWriter& writer) override;
    bool HandleResponse(const std::string& json) override;

private:
    engine::Value m_logData = engine::Value::NewObject();
};

class FinishQuestMissionLogic : public TransactionLogic { // won or lost
public:
    FinishQuestMissionLogic(int questId, int missionIndex, const BattleReport& report);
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
    QuitMissionLogic(const std::string& missionName, const BattleReport& report);
    QuitMissionLogic(int questId, int missionIndex, const BattleReport& report);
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
