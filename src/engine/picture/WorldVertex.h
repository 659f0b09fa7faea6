#pragma once
// A corner of something that a camera sees, already at its place in the world.
#include "engine/core/Enum.h"
#include "engine/picture/Color32.h"

namespace engine {

enum class eWorldShape : uint8_t {
    Solid,   // the face as it is
    Picture, // with the texture
    Disc,    // a soft round spot; the uv goes from 0 to 1 across it
    Ring,
};
ENUM_NAMES(eWorldShape, Solid, Picture, Disc, Ring);

struct WorldVertex {
    Vector3 m_position;
    Vector3 m_normal; // zero: takes no light
    Vector2 m_uv;
    Color32 m_color;
    Color32 m_glow{0, 0, 0, 0}; // added after the light; its alpha is how much the surface mirrors the city's lights
    eWorldShape m_shape = eWorldShape::Solid;
    uint8_t m_light = 0;    // 255: adds its light to what lies behind instead of covering it
    uint8_t m_isFogged = 1; // 0: as clear far away as near
    uint8_t m_isPaint = 0;  // takes colours that are given when it is drawn
};

}
