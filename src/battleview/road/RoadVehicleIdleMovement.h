#pragma once
// Lets a car drift about its place while the road runs: forwards and back in turn, and a little to the sides.
#include "engine/core/Component.h"
#include "engine/core/Vectors.h"

class RoadVehicleIdleMovement : public engine::Component {
public:
    float m_minX = -0.3f, m_maxX = 0.3f;
    float m_minZ = -1, m_maxZ = 1; // how far it falls back, and gets ahead

    void Stop(float centreTime); // returns home within that many seconds; below 0 it stays where it is

    void Awake() override;
    void OnEnable() override;
    void Update() override;

private:
    void NextLeg();
    engine::Vector3 m_originalPosition, m_start, m_target;
    float m_direction = 1;
    float m_t = 1, m_speed = 1; // of the way to its target; ways a second
    bool m_isReturning = false;
    static const bool g_described;
};
