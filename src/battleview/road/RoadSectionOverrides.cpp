#include "battleview/road/RoadSectionOverrides.h"
#include "engine/core/Describe.h"

const bool RoadSectionOverrides::g_described =
    engine::Describe<RoadSectionOverrides>("RoadSectionOverrides").Set<&RoadSectionOverrides::m_length>("length");
