#pragma once
// The table of the clan league: what earns points in a season, and who gets its reward.
#include "gamedata/GameTable.h"

class ClanLeagueParams : public GameTable<ClanLeagueParams> {
public:
    struct TitanPoints {
        int m_finishPoints = 0; // for beating it
        int m_healthPoints = 0; // at most, for damage to it

        void Serialise(ZT::DictSerialiser& serialiser);
    };
    int m_warWinPoints = 300'000;
    int m_warKillPoints = 1'000;
    std::vector<TitanPoints> m_titanPoints; // by the titan's stars
    int m_rewardCutoffDays = 14;            // whoever joined later gets no reward
    int m_seasonPointsDivide = 4;

    std::string_view GetGameDataId() const override { return "clan_league"; }
    void Serialise(ZT::DictSerialiser& serialiser) override;

private:
    static const bool g_described;
};
