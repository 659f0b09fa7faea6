#include "gamedata/shop/DailyRewardParams.h"
#include "engine/core/Describe.h"
#include "foundation/serialiser/DictSerialiser.h"

void DailyRewardParams::DailyReward::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("days", m_days);
    serialiser.Serialise("rewards", m_rewards);
}

void DailyRewardParams::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("definitions", m_rewardDefinitions);
    serialiser.Serialise("start_mission", m_startAfterMission);
}

std::shared_ptr<const DailyRewardParams::DailyReward> DailyRewardParams::GetDefinition(int index) const
{
    return index >= 0 && size_t(index) < m_rewardDefinitions.size() ? m_rewardDefinitions[size_t(index)] : nullptr;
}

const bool DailyRewardParams::g_described = engine::Describe<DailyRewardParams>("DailyRewardParams");
