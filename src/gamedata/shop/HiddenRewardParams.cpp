/*
 * Turns the table of hidden rewards into a dict of events, keyed by the event's id, with a plain
 * list of rewards in each event.
 */
#include "gamedata/shop/HiddenRewardParams.h"
#include "engine/core/Describe.h"
#include "foundation/serialiser/DictSerialiser.h"

void HiddenRewardParams::HiddenRewardDefinition::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("mission_id", m_missionId);
    serialiser.Serialise("reward_type", m_resourceType);
    serialiser.Serialise("reward_num", m_amount);
}

void HiddenRewardParams::HiddenRewardEventDefinition::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("event_id", m_eventId);
    serialiser.Serialise("rewards", m_rewards);
}

void HiddenRewardParams::Serialise(ZT::DictSerialiser& serialiser) { serialiser.SerialiseAsDict("events", "event_id", m_events); }

// Throws whatever the data holds, so a caller can't go on as if the table had been read.
void HiddenRewardParams::ReadGameData(const engine::Value&) { throw std::runtime_error("HiddenRewardParams can't be read"); }

const bool HiddenRewardParams::g_described = engine::Describe<HiddenRewardParams>("HiddenRewardParams");
