#pragma once
// Shakes the board when tiles break. A bomb shakes it more than a match, a gem more than a bomb; what is weaker never interrupts.
#include "engine/core/Random.h"
#include "engine/core/Vectors.h"

class GridShake {
public:
    enum class eShakeType { Off, Tile, Bomb, Gem };

    struct Params {
        float m_amplitude = 20;            // units
        float m_frequency = 10;            // changes of direction in a second
        float m_duration = 1;              // seconds
        float m_tileAmplitudeIncrease = 0; // with each match while it shakes
        float m_maxAmplitude = 0;

        static const bool g_described;
    };

    Params m_tileShake, m_bombShake, m_gemShake;

    void AddTile();
    void AddBomb();
    void AddGem();
    bool IsRunning() const { return m_type != eShakeType::Off; }
    engine::Vector3 Step(float seconds); // gives where the board lies after them

private:
    void Start(eShakeType type, const Params& params);
    void Turn();

    eShakeType m_type = eShakeType::Off;
    Params m_active;
    float m_amplitude = 0, m_angle = 0, m_time = 0; // units, degrees, seconds left
    engine::Vector3 m_from, m_to;
    engine::Random m_random; // apart from the battle's own luck
    static const bool g_described;
};
