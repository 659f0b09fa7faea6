/*
 * Measures and places UI rectangles without waiting for the regular layout, and works out where
 * one element lies on a layer or within another. The layout comes in two walks over the same tree:
 * PerformLayoutCalculation collects sizes from the children upwards, then PerformLayoutControl
 * hands out places from the parent downwards. Both take their components from EnabledOn, which
 * leaves out what is disabled or inactive. Nothing is kept here between calls; the results live in
 * the components themselves.
 */
#include "ui/UiUtils.h"
#include "engine/ui/layout/ContentSizeFitter.h"
#include "engine/ui/layout/LayoutGroup.h"
#include "foundation/maths/MathUtils.h"
#include "ui/screens/FELayer.h"

namespace ZT::UiUtils {

template <class T> static std::vector<T*> EnabledOn(const engine::RectTransform& rect)
{
    std::vector<T*> found;
    for (const auto& component : rect.Owner().Components())
        if (T* part = dynamic_cast<T*>(component.get()); part && component->IsEnabled() && rect.Owner().IsActive()) found.push_back(part);
    return found;
}

void PerformLayoutCalculation(engine::RectTransform* rect)
{
    if (!rect) return;
    const auto elements = EnabledOn<engine::ILayoutElement>(*rect);
    // Without an element or a group the walk stops, and nothing below this rectangle is measured.
    if (elements.empty() && !rect->Get<engine::LayoutGroup>()) return;
    // Children come first, because a parent's size may build on theirs. A child without a
    // rectangle is caught by the test at the top.
    for (const auto& child : rect->Owner().Children()) PerformLayoutCalculation(child->Get<engine::RectTransform>());
    for (engine::ILayoutElement* element : elements)
        for (const engine::eAxis axis : {engine::eAxis::Horizontal, engine::eAxis::Vertical}) element->Measure(axis);
}

void PerformLayoutControl(engine::RectTransform* rect)
{
    if (!rect) return;
    auto controllers = EnabledOn<engine::ILayoutController>(*rect);
    if (controllers.empty()) return;
    // Those that place themselves go first, so the rectangle has its own size before others
    // arrange children in it. Stable, so the order within both groups remains.
    std::ranges::stable_partition(controllers, &engine::ILayoutController::PlacesItself);
    for (engine::ILayoutController* controller : controllers)
        for (const engine::eAxis axis : {engine::eAxis::Horizontal, engine::eAxis::Vertical}) controller->Place(axis);
    for (const auto& child : rect->Owner().Children()) PerformLayoutControl(child->Get<engine::RectTransform>());
}

float GetLayoutProperty(const engine::RectTransform* rect, LayoutProperty property, float defaultValue,
                        const engine::ILayoutElement** source)
{
    if (source) *source = nullptr;
    if (!rect) return 0;
    float best = defaultValue;
    int priority = std::numeric_limits<int>::min();
    for (const engine::ILayoutElement* element : EnabledOn<engine::ILayoutElement>(*rect)) {
        const float value = property(*element);
        // Negative values do not count. A higher priority wins even with a smaller value; at equal
        // priority the larger value does. With 40 and 60 at priority 1 and 30 at priority 2 the
        // answer is 30, even if the default is 50.
        if (value < 0 || element->LayoutPriority() < priority || (element->LayoutPriority() == priority && value <= best)) continue;
        best = value;
        priority = element->LayoutPriority();
        if (source) *source = element;
    }
    return best;
}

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
    // Corners 0 and 2 lie opposite each other. In an area from 100 to 300, a target from 150 to
    // 250 gives 0.25 and 0.75, so it begins at 0.25 and is 0.5 wide.
    const auto share = [&](engine::Vector3 corner) {
        return engine::Vector2{MathUtils::InverseLerp(outer[0].x, outer[2].x, corner.x),
                               MathUtils::InverseLerp(outer[0].y, outer[2].y, corner.y)};
    };
    const engine::Vector2 low = share(inner[0]), size = share(inner[2]) - low;
    return {low.x, low.y, size.x, size.y};
}

}
