#pragma once
// The pools from which the server deals each player's daily and weekly tasks. Tools write them for the server; the game reads none.
#include "gamedata/ResourceCollection.h"
#include "gamedata/ServerGameParamsEntry.h"

class PeriodicTaskParams : public ServerGameParamsEntry {
public:
    struct TaskDefinition {
        eTaskType m_type = eTaskType::complete_all;
        int m_target = 0;
        int m_minPlayerLevel = 0, m_maxPlayerLevel = 0; // who may get it
        ResourceCollection m_reward;

        void Serialise(ZT::DictSerialiser& serialiser);
    };
    std::vector<TaskDefinition> m_dailyDefinitions, m_weeklyDefinitions;

    std::string_view GetGameDataId() const override { return "periodic_tasks"; }
    void ReadGameData(const engine::Value& data) override;
    void Serialise(ZT::DictSerialiser& serialiser) override; // only writes

private:
    static const bool g_described;
};
