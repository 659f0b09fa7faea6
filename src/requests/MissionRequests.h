#pragma once
// Requests about missions. The server takes the fuel and gives the rewards.
#include "gamedata/GameEnums.h"
#include "requests/UnsentResult.h"

struct BattleReport;
struct MissionDefinition;

class StartLevelLogic : public Request<"startLevel"> { // of the campaign
public:
    explicit StartLevelLogic(const std::string& missionName);
};

class StartQuestMissionLogic : public Request<"startQuestMission"> {
public:
    StartQuestMissionLogic(int questId, int missionIndex);
};

class CompleteLevelLogic : public Request<"completeLevel", BattleResultLogic> { // of the campaign or beside it, won or lost
public:
    CompleteLevelLogic(const std::string& missionName, int missionIndex, const BattleReport& report);

protected:
    bool HandleResponse(const std::string& json) override;

private:
    engine::Value m_logData = engine::Value::NewObject();
};

class FinishQuestMissionLogic : public Request<"finishQuestMission", BattleResultLogic> { // won or lost
public:
    FinishQuestMissionLogic(int questId, int missionIndex, const BattleReport& report);

protected:
    bool HandleResponse(const std::string& json) override;

private:
    engine::Value m_logData = engine::Value::NewObject();
};

class AutoWinLevelLogic : public Request<"autoWinLevel"> { // by loot tickets, that many times
public:
    AutoWinLevelLogic(const MissionDefinition& missionDef, const std::string& teamId, int count);
};

class QuitMissionLogic : public Request<"quitMission"> {
public:
    QuitMissionLogic(const std::string& missionName, const BattleReport& report);
    QuitMissionLogic(int questId, int missionIndex, const BattleReport& report);
};

class CollectStarChest : public Request<"collectStarChest"> { // the next one of a district
public:
    explicit CollectStarChest(int districtIndex);
};

class UseFuelFlaskLogic : public Request<"useFuelFlask"> { // fills what it is for
public:
    explicit UseFuelFlaskLogic(eResourceType flaskType);
};
