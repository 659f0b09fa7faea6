#include "ui/UiUtils.h"
#include "engine/ui/layout/ContentSizeFitter.h"
#include "foundation/maths/MathUtils.h"
#include "ui/screens/FELayer.h"

namespace ZT::UiUtils {

void ManualProcessContentSizeFitter(engine::ContentSizeFitter& fitter)
{
    fitter.Place(engine::eAxis::Vertical);
    fitter.Place(engine::eAxis::Horizontal);
}

engine::Vector3 GetUIElementWorldPosition(const engine::SceneObject& element)
{
    const auto layer = element.GetAbove<FELayer>();
    if (!layer) return {};
    const engine::Vector3 place = element.GetTransform().Position();
    return engine::RectTransform::Of(*layer).ScreenToWorld({place.x, place.y}).value_or(engine::Vector3());
}

engine::Rect ShareOf(const engine::RectTransform& area, const engine::RectTransform& target)
{
    const engine::RectTransform::Corners outer = area.WorldCorners(), inner = target.WorldCorners();
    const auto share = [&](engine::Vector3 corner) {
        return engine::Vector2{MathUtils::InverseLerp(outer[0].x, outer[2].x, corner.x),
                               MathUtils::InverseLerp(outer[0].y, outer[2].y, corner.y)};
    };
    const engine::Vector2 low = share(inner[0]), size = share(inner[2]) - low;
    return {low.x, low.y, size.x, size.y};
}

}
