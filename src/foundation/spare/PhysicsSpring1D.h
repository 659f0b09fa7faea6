#pragma once
// A damped spring that pulls a length towards its target.

namespace ZT {

class PhysicsSpring1D {
public:
    float m_strength = 1;       // acceleration for each unit of distance
    float m_linearVelocity = 0; // on top of what the spring does, straight towards the target
    float m_maxVelocity = 1, m_maxLength = 10, m_minLength = -10;
    float m_dampening = 0.1f;                           // share of the velocity lost in each step
    float m_sleepVelocity = 0.1f, m_sleepLength = 0.1f; // slower and nearer than these, it settles

    void AddLength(float length) { m_length += length; } // also beyond the bounds
    void SetTargetLength(float length) { m_targetLength = Bounded(length); }
    void SetLength(float length) { m_length = Bounded(length); }
    float GetTargetLength() const { return m_targetLength; }
    float GetLength() const { return m_length; }
    float GetVelocity() const { return m_velocity; }
    void Reset(float length = 0);
    void Update(float seconds); // turns back at the bounds, where the length may pass them for a moment

private:
    float Bounded(float length) const;
    float m_targetLength = 0, m_length = 0, m_velocity = 0;
};

}
