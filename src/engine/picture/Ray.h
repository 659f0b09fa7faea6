#pragma once
#include "engine/core/Vectors.h"

namespace engine {

struct Ray {
    Vector3 m_origin, m_direction; // of length 1
    Vector3 Point(float distance) const { return m_origin + m_direction * distance; }
};

}
