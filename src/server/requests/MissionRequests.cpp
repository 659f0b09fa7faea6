#include "server/requests/MissionRequests.h"
#include "gamedata/ServerGameParams.h"

StartLevelLogic::StartLevelLogic(const std::string& missionName)
{
    m_data.Serialise("mission_name", missionName);
    ServerGameParams::Instance()->SerialiseDataVersions("data_versions", m_data);
}

StartQuestMissionLogic::StartQuestMissionLogic(int questId, int missionIndex)
{
    m_data.Serialise("quest_id", questId);
    m_data.Serialise("mission_index", missionIndex);
    ServerGameParams::Instance()->SerialiseDataVersions("data_versions", m_data);
}
