#pragma once
// The player goes into a mission of a quest. The server takes the fuel.
#include "gamedata/ServerGameParams.h"
#include "server/TransactionLogic.h"

class StartQuestMissionLogic : public TransactionLogic {
public:
    StartQuestMissionLogic(int questId, int missionIndex)
    {
        m_data.Serialise("quest_id", questId);
        m_data.Serialise("mission_index", missionIndex);
        ServerGameParams::Instance()->SerialiseDataVersions("data_versions", m_data);
    }
    std::string_view GetHandlerID() const override { return "startQuestMission"; }
};
