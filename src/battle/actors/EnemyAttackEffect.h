#pragma once
// What the camera and the screen do when an enemy strikes: EnemyActor::AttackEffect.
#include "engine/core/Vectors.h"
#include <string>

struct EnemyAttackEffect {
    engine::Vector3 m_cameraKnockback, m_cameraRotation;
    float m_duration = 0; // seconds
    std::string m_screenEffect;
    static const bool g_described;
};
