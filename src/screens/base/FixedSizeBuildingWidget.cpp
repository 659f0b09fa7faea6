/*
 * Corrects transforms against the zoom and the movement of the base. The first two components look
 * up the UIZoomImage above them in Awake and then adjust themselves every frame: one scales itself
 * inversely to the zoom, the other shifts against the sideways movement. BuildingPlotGroup only
 * carries a level that is set through its description.
 */
#include "screens/base/FixedSizeBuildingWidget.h"
#include "engine/core/Describe.h"
#include "engine/picture/Picture.h"
#include "engine/ui/canvas/RectTransform.h"
#include "ui/scrolling/UIZoomImage.h"

using engine::Describe, engine::Vector3;

void FixedSizeBuildingWidget::Awake() { m_zoom = GetAbove<UIZoomImage>(); }

void FixedSizeBuildingWidget::Update()
{
    // At zoom 2 the scale is 0.5 and the size stays the same; at zoom 0.5 it is held at 1, so the
    // widget shrinks with the base.
    const float scale = 1 / std::max(1.0f, m_zoom->CurrentZoom()); // from afar all of them would lie on each other
    if (GetTransform().LocalScale().x != scale) GetTransform().SetLocalScale({scale, scale, scale});
    if (m_inSight) KeepInSight();
}

void FixedSizeBuildingWidget::KeepInSight()
{
    constexpr float EDGE = 12; // beside the window's sides
    const float half = (m_inSight->Size().x / 2 + EDGE) * GetTransform().LossyScale().x, width = engine::Picture::Instance().Size().x;
    Vector3 place = GetTransform().Position();
    // It starts from the parent's x, not its own, so it returns to its place once there is room. A
    // part wider than the window would make the upper bound smaller than the lower, which
    // std::clamp doesn't allow; the max prevents that.
    place.x = std::clamp(Owner().Parent()->GetTransform().Position().x, half, std::max(half, width - half));
    GetTransform().SetPosition(place);
}

const bool FixedSizeBuildingWidget::g_described =
    Describe<FixedSizeBuildingWidget>("FixedSizeBuildingWidget").Set<&FixedSizeBuildingWidget::m_inSight>("in_sight");

void FarAwayWidget::Awake()
{
    m_zoom = GetAbove<UIZoomImage>();
    m_place = GetTransform().LocalPosition().x;
}

void FarAwayWidget::LateUpdate()
{
    Vector3 place = GetTransform().LocalPosition();
    // With m_part at 0.25, a base moved by 100 at zoom 1 shifts this by -75, so 25 remain to be
    // seen. At 1 it moves fully with the base.
    const float x = m_place - m_zoom->GetTransform().LocalPosition().x / m_zoom->CurrentZoom() * (1 - m_part);
    if (place.x == x) return;
    place.x = x;
    GetTransform().SetLocalPosition(place);
}

const bool FarAwayWidget::g_described = Describe<FarAwayWidget>("FarAwayWidget").Set<&FarAwayWidget::m_part>("part");

const bool BuildingPlotGroup::g_described =
    Describe<BuildingPlotGroup>("BuildingPlotGroup").Set<&BuildingPlotGroup::m_strongholdLevel>("stronghold_level");
