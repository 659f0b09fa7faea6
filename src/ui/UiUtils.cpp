#include "ui/UiUtils.h"
#include "engine/ui/layout/ContentSizeFitter.h"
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

}
