#pragma once
// The table of rivals that the server plays in wars. The game only keeps it.
#include "gamedata/ServerGameParamsEntry.h"
#include <vector>

class WarBotParams : public ServerGameParamsEntry {
public:
    struct BotPlayer {
        int m_id = 0;
        std::string m_name;
        int m_avatar = 0;
        int m_level = 0;
        std::vector<std::string> m_team, m_cars; // definitions of heroes and cars
        int m_minPower = 0, m_maxPower = 0;

        void Serialise(ZT::DictSerialiser& serialiser);
    };
    struct Difficulty {
        float m_teamPower = 0;
        float m_minAttack = 0;
        float m_attackDecay = 0;
        float m_attackScale = 0;
        int m_buff = 0;
        int m_minPoints = 0, m_maxPoints = 0;

        void Serialise(ZT::DictSerialiser& serialiser);
    };
    std::vector<BotPlayer> m_players;
    std::vector<Difficulty> m_difficulty;

    std::string_view GetGameDataId() const override { return "war_bots"; }
    void Serialise(ZT::DictSerialiser& serialiser) override;

private:
    static const bool g_described;
};
