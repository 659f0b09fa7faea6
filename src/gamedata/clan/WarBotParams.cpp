#include "gamedata/clan/WarBotParams.h"
#include "engine/core/Describe.h"
#include "foundation/serialiser/DictSerialiser.h"

void WarBotParams::BotPlayer::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("id", m_id);
    serialiser.Serialise("name", m_name);
    serialiser.Serialise("avatar", m_avatar);
    serialiser.Serialise("level", m_level);
    serialiser.Serialise("team", m_team);
    serialiser.Serialise("cars", m_cars);
    serialiser.Serialise("min_power", m_minPower);
    serialiser.Serialise("max_power", m_maxPower);
}

void WarBotParams::Difficulty::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("team_power_scale", m_teamPower);
    serialiser.Serialise("min_attack", m_minAttack);
    serialiser.Serialise("attack_decay", m_attackDecay);
    serialiser.Serialise("attack_scale", m_attackScale);
    serialiser.Serialise("buff", m_buff);
    serialiser.Serialise("min_points", m_minPoints);
    serialiser.Serialise("max_points", m_maxPoints);
}

void WarBotParams::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("players", m_players);
    serialiser.Serialise("difficulty", m_difficulty);
}

const bool WarBotParams::g_described = engine::Describe<WarBotParams>("WarBotParams");
