#pragma once
// A corner of something drawn on a canvas. Beside pictures these are shapes that the shader draws by their measures, sharp at every size:
// boxes with round corners and a rim, soft shadows, and letters with an outline.
#include "engine/picture/Color32.h"

namespace engine {

enum class eUiShape : uint8_t {
    Box,     // filled with the colour of its corners; m_rim wide rim inside the edge
    Picture, // the same, filled with the texture
    Shadow,  // a box whose edge is blurred over m_rim
    Letter,  // from the font's atlas; m_rim is the outline's width
};

struct UiVertex {
    Vector3 m_position; // in canvas units: on a screen canvas pixels from the bottom left
    Vector2 m_uv;       // in the texture, from 0 to 1, from the bottom left
    Vector2 m_place;    // from the shape's centre
    Vector2 m_halfSize; // of the shape; zero for no edge at all
    float m_radius = 0; // of its corners
    float m_rim = 0;    // see eUiShape
    Color32 m_color{255, 255, 255, 255};
    Color32 m_rimColor{0, 0, 0, 0};
    eUiShape m_shape = eUiShape::Box;
    uint8_t m_light = 0; // 255: adds its light to what lies below instead of covering it
    uint8_t m_page = 0;  // of the letters' atlas
    uint8_t m_spare = 0;
};

}
