#pragma once
// Rewards that events hide in missions. The server grants them; the game can write this table, but refuses to read it.
#include "gamedata/ServerGameParamsEntry.h"
#include <vector>

class HiddenRewardParams : public ServerGameParamsEntry {
public:
    struct HiddenRewardDefinition {
        std::string m_missionId;
        std::string m_resourceType;
        int m_amount = 0;

        void Serialise(ZT::DictSerialiser& serialiser);
    };
    struct HiddenRewardEventDefinition {
        std::string m_eventId;
        std::vector<HiddenRewardDefinition> m_rewards;

        void Serialise(ZT::DictSerialiser& serialiser);
    };

    std::vector<HiddenRewardEventDefinition> m_events;

    std::string_view GetGameDataId() const override { return "hidden_rewards"; }
    void Serialise(ZT::DictSerialiser& serialiser) override;
    [[noreturn]] void ReadGameData(const engine::Value& data) override;

private:
    static const bool g_described;
};
