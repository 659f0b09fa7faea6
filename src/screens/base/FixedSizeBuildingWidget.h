#pragma once
// Keeps its size on the screen while the player zooms into the base.
#include "engine/core/Component.h"

class UIZoomImage;
namespace engine {
class RectTransform;
}

class FixedSizeBuildingWidget : public engine::Component {
public:
    void Awake() override;
    void Update() override;

private:
    void KeepInSight();
    engine::Ref<UIZoomImage> m_zoom;
    engine::Ref<engine::RectTransform> m_inSight; // a part that moves sideways with it to stay whole within the window
    static const bool g_described;
};

// Lags behind when the base is moved sideways, as what is far away does.
class FarAwayWidget : public engine::Component {
public:
    void Awake() override;
    void LateUpdate() override;

private:
    engine::Ref<UIZoomImage> m_zoom;
    float m_part = 1; // of the way that the base goes
    float m_place = 0;
    static const bool g_described;
};

// Holds the plots that open together.
class BuildingPlotGroup : public engine::Component {
public:
    int m_strongholdLevel = 0;

private:
    static const bool g_described;
};
