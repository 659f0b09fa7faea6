#pragma once
// Requests about missions. The server takes the fuel and gives the rewards.
#include "server/TransactionLogic.h"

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
