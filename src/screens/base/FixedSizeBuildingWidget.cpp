#include "screens/base/FixedSizeBuildingWidget.h"
#include "engine/core/Describe.h"
#include "ui/scrolling/UIZoomImage.h"

using engine::Describe, engine::Vector3;

void FixedSizeBuildingWidget::Awake() { m_zoom = GetAbove<UIZoomImage>(); }

void FixedSizeBuildingWidget::Update()
{
    const float scale = 1 / m_zoom->CurrentZoom();
    if (GetTransform().LocalScale().x != scale) GetTransform().SetLocalScale({scale, scale, scale});
}

const bool FixedSizeBuildingWidget::g_described = Describe<FixedSizeBuildingWidget>("FixedSizeBuildingWidget");

void FarAwayWidget::Awake()
{
    m_zoom = GetAbove<UIZoomImage>();
    m_place = GetTransform().LocalPosition().x;
}

void FarAwayWidget::LateUpdate()
{
    Vector3 place = GetTransform().LocalPosition();
    const float x = m_place - m_zoom->GetTransform().LocalPosition().x / m_zoom->CurrentZoom() * (1 - m_part);
    if (place.x == x) return;
    place.x = x;
    GetTransform().SetLocalPosition(place);
}

const bool FarAwayWidget::g_described = Describe<FarAwayWidget>("FarAwayWidget").Set<&FarAwayWidget::m_part>("part");

const bool BuildingPlotGroup::g_described =
    Describe<BuildingPlotGroup>("BuildingPlotGroup").Set<&BuildingPlotGroup::m_strongholdLevel>("stronghold_level");
