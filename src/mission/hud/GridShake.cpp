#include "mission/hud/GridShake.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "foundation/maths/MathUtils.h"

using engine::Vector3;
using ZT::MathUtils::MoveTowards;

void GridShake::AddTile()
{
    if (IsRunning())
        m_amplitude = MoveTowards(m_amplitude, m_active.m_maxAmplitude, m_active.m_tileAmplitudeIncrease);
    else
        Start(eShakeType::Tile, m_tileShake);
}

void GridShake::AddBomb()
{
    if (m_type < eShakeType::Bomb) Start(eShakeType::Bomb, m_bombShake);
}

void GridShake::AddGem()
{
    if (m_type < eShakeType::Gem) Start(eShakeType::Gem, m_gemShake);
}

void GridShake::Start(eShakeType type, const Params& params)
{
    if (params.m_duration <= 0) return;
    m_type = type;
    m_active = params;
    m_time = params.m_duration;
    m_amplitude = params.m_amplitude;
    m_to = {};
    Turn();
}

void GridShake::Turn()
{
    m_from = m_to;
    m_angle = std::fmod(m_angle + 135 + float(m_random.Range(0, 90)), 360.f);
    m_to = engine::Quaternion::AngleAxis(m_angle, {0, 0, 1}) * Vector3(0, 1, 0);
}

Vector3 GridShake::Step(float seconds)
{
    if (!IsRunning()) return {};
    const float before = m_time * m_active.m_frequency;
    m_time = MoveTowards(m_time, 0, seconds);
    const float now = m_time * m_active.m_frequency;
    float blend = 1 - (now - std::floor(now));
    if (std::floor(before) != std::floor(now)) {
        Turn();
        blend = 0;
    }
    const Vector3 place = Lerp(m_from, m_to, blend) * (m_amplitude * m_time / m_active.m_duration);
    if (m_time == 0) {
        m_type = eShakeType::Off;
        m_amplitude = 0;
    }
    return place;
}

const bool GridShake::Params::g_described = engine::Describe<GridShake::Params>("GridShake.Params")
                                                .Set<&GridShake::Params::m_amplitude>("amplitude")
                                                .Set<&GridShake::Params::m_frequency>("frequency")
                                                .Set<&GridShake::Params::m_duration>("duration")
                                                .Set<&GridShake::Params::m_tileAmplitudeIncrease>("increase")
                                                .Set<&GridShake::Params::m_maxAmplitude>("most");
const bool GridShake::g_described = engine::Describe<GridShake>("GridShake")
                                        .Set<&GridShake::m_tileShake>("tile")
                                        .Set<&GridShake::m_bombShake>("bomb")
                                        .Set<&GridShake::m_gemShake>("gem");
