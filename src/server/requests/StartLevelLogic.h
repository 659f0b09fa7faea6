#pragma once
// The player goes into a campaign mission. The server takes the fuel.
#include "gamedata/ServerGameParams.h"
#include "server/TransactionLogic.h"

class StartLevelLogic : public TransactionLogic {
public:
    explicit StartLevelLogic(const std::string& missionName)
    {
        m_data.Serialise("mission_name", missionName);
        ServerGameParams::Instance()->SerialiseDataVersions("data_versions", m_data);
    }
    std::string_view GetHandlerID() const override { return "startLevel"; }
};
