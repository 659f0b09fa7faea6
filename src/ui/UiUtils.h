#pragma once
// Small helpers for screens and lists: layout at once, places on a layer, and texts that are revised by newer keys.
#include "engine/ui/canvas/RectTransform.h"
#include "engine/ui/layout/Layout.h"
#include "foundation/text/Localization.h"

namespace engine {
class ContentSizeFitter;
}

namespace ZT::UiUtils {

inline void ForceRebuildLayoutImmediate(engine::RectTransform& target) { engine::Layout::Rebuild(target); }
void PerformLayoutCalculation(engine::RectTransform* rect); // from the bottom up: how large all want to be
void PerformLayoutControl(engine::RectTransform* rect);     // from the top down: where they stand
using LayoutProperty = float (*)(const engine::ILayoutElement&);
float GetLayoutProperty(const engine::RectTransform* rect, LayoutProperty property, float defaultValue,
                        const engine::ILayoutElement** source = nullptr); // that decided it
void ManualProcessContentSizeFitter(engine::ContentSizeFitter& fitter);
engine::Vector3 GetUIElementWorldPosition(const engine::SceneObject& element); // on the plane of the layer above it; zero without one
engine::Rect ShareOf(const engine::RectTransform& area, const engine::RectTransform& target); // where it is: 0 to 1 across and up the area

inline std::string LocaliseGet(std::string id) { return Localization::Get(Localization::Newest(std::move(id))); }
template <class... A> std::string LocaliseFormat(std::string id, const A&... values)
{
    return Localization::Format(Localization::Newest(std::move(id)), values...);
}

}
