/*
 * Moves a length towards its target in steps: each Update works out the velocity, then the length,
 * then the direction at the bounds.
 */
#include "foundation/spare/PhysicsSpring1D.h"
#include "foundation/maths/MathUtils.h"
#include <cmath>

namespace ZT {

using MathUtils::MoveTowards;

float PhysicsSpring1D::Bounded(float length) const { return std::clamp(length, m_minLength, m_maxLength); }

void PhysicsSpring1D::Reset(float length)
{
    m_targetLength = m_length = Bounded(length);
    m_velocity = 0;
}

void PhysicsSpring1D::Update(float seconds)
{
    const float distance = m_targetLength - m_length;
    // From rest, with distance 10, strength 1, dampening 0.1 and 0.1 seconds: (0 + 1) * 0.9 = 0.9.
    m_velocity = (m_velocity + distance * m_strength * seconds) * (1 - m_dampening);
    if (std::abs(m_velocity) < m_sleepVelocity && std::abs(distance) < m_sleepLength)
        m_velocity = MoveTowards(m_velocity, 0, m_sleepVelocity * seconds);
    else
        m_velocity = std::clamp(m_velocity, -m_maxVelocity, m_maxVelocity);
    m_length = MoveTowards(m_length + m_velocity * seconds, m_targetLength, m_linearVelocity * seconds);
    // Sets the sign instead of flipping it, so a length still outside keeps heading back.
    if (m_length > m_maxLength)
        m_velocity = -std::abs(m_velocity);
    else if (m_length < m_minLength)
        m_velocity = std::abs(m_velocity);
}

}
