#pragma once
// Says how long a section of the road is, whatever stands on it and reaches beyond.
#include "engine/core/Component.h"

class RoadSectionOverrides : public engine::Component {
public:
    float m_length = 0;
    void PositionChildSections(); // takes the length of what stands on it

private:
    static const bool g_described;
};
