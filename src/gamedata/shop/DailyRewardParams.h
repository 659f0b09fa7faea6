#pragma once
// The ladder of rewards for coming back each day.
#include "gamedata/GameTable.h"
#include "gamedata/ResourceCollection.h"
#include "gamedata/Rows.h"

class DailyRewardParams : public GameTable<DailyRewardParams> {
public:
    struct DailyReward {
        int m_days = 0; // after the one before
        ResourceCollection m_rewards;

        void Serialise(ZT::DictSerialiser& serialiser);
    };

    Rows<DailyReward> m_rewardDefinitions;
    int m_startAfterMission = 4; // active while the next mission of the campaign is behind this one

    std::shared_ptr<const DailyReward> GetDefinition(int index) const; // none behind the end

    std::string_view GetGameDataId() const override { return "daily_rewards"; }
    void Serialise(ZT::DictSerialiser& serialiser) override;

private:
    static const bool g_described;
};
