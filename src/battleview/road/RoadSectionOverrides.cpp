#include "battleview/road/RoadSectionOverrides.h"
#include "engine/core/Describe.h"
#include "foundation/scene/SceneObjectUtils.h"

void RoadSectionOverrides::PositionChildSections() { m_length = ZT::SceneObjectUtils::GetMeshBounds(Owner()).m_extents.z * 2; }

const bool RoadSectionOverrides::g_described = engine::Describe<RoadSectionOverrides>("RoadSectionOverrides")
                                                   .Set<&RoadSectionOverrides::m_length>("length")
                                                   .On<&RoadSectionOverrides::PositionChildSections>("PositionChildSections");
