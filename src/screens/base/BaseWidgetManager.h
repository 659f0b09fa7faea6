#pragma once
// The player's base as one large picture, to be dragged and zoomed into. It knows the plots on it, leads the view to them, and collects what
// the farms have made. It stands on the picture, inside a scroll view; the plots lie below it.
#include "engine/core/Vectors.h"
#include "engine/ui/pointer/Handlers.h"
#include "foundation/pools/SimpleSceneObjectPool.h"
#include "foundation/scene/SceneSingleton.h"
#include "gamedata/GameEnums.h"
#include <optional>
#include <vector>

class BuildingPlotWidget;
class FarmBuildingData;
class LockedBaseAreaWidget;
class SelectedBuildingWidget;
class UIZoomImage;
class VIPWidget;
namespace ZT {
class Variables;
}
namespace engine {
class RectTransform;
class ScrollView;
}

class BaseWidgetManager : public ZT::SceneSingleton<BaseWidgetManager>, public engine::IBeginDragHandler {
public:
    // Looking around
    bool IsScrolling = false; // by itself, not by the player
    bool SupressPlayerInput() const;
    void SetSupressPlayerInput(bool suppress);
    float CurrentZoom() const;
    void ScrollToPlot(int plot, bool zoom, bool cancellable); // zoom: as near as it gets; cancellable: by a finger
    void ScrollToPosition(engine::Vector3 position, float zoom, bool cancellable);
    void SnapToScroll(float normalisedHorizontalPos, float zoom);
    void LookAt(int plot, bool cancellable = true); // until LookBack, or until the player looks elsewhere
    void LookAtAbove(float covered, int plot);      // the same while something covers the lower part of the view, that high
    void LookBack();
    void PanAcrossBase();                                  // slowly, from its right end to the left one
    void TestHighlight() { ScrollToPlot(1, true, false); } // for developers
    void TestHighlight2() { ScrollToPlot(2, true, false); }

    // Plots
    engine::Ref<BuildingPlotWidget> GetPlotWidget(int plotIndex) const; // none for a number that no plot has
    engine::Vector3 GetPlotPosition(int plotIndex) const;               // in the world
    int SelectedPlot() const;                                           // -1 when none is
    void OnBuildingSelected(BuildingPlotWidget& plotWidget);
    void OnBuildingSelected(int plotIndex);
    void OnBackgroundClicked(); // selects none
    void OnBuildingFinished(const BuildingPlotWidget& plotWidget);

    // Collecting
    int CollectFarmClicked(BuildingPlotWidget& plot); // how much it was
    void CollectCashVanClicked(engine::Ref<engine::Transform> source, int collectAmount, float percentCollected);
    void CollectVipClicked(engine::Ref<engine::Transform> source);
    ZT::SimpleSceneObjectPool* PoolForResource(eResourceType type); // the icons that fly; none for most

    void Awake() override;
    void Start() override;
    void Update() override;
    void OnDisable() override;
    void OnBeginDrag(engine::PointerEventData&) override { m_before.reset(); }

private:
    void OnTransitionInStarted();
    void OnTransitionOutStarted() { IsScrolling = false; }
    void OnFocus();
    void OnBaseUpdated();
    void NumberPlots();
    void ShowVip();

    void FillViewport();
    void CloseOutOfSight();
    engine::RectTransform& Viewport() const;
    void RememberView();
    void ReduceScrollArea();
    void MakeRoom(float height);
    void SetRoom(engine::Vector2 room);
    engine::Vector3 RoomThatStays() const;
    engine::Task MoveViewportBack();
    void StartScroll(engine::Task scroll, bool cancellable);
    void CancelScroll();
    engine::Task Scroll(engine::Vector3 target, float zoom);
    engine::Task ScrollBack();
    engine::Task Pan();

    void TellStorageFull(eResourceType type);
    void FlyToTopBar(engine::Ref<engine::Transform> source, eResourceType type, int count);
    engine::Task AnimateResourcesToTopBar(engine::Ref<engine::Transform> source, engine::Ref<engine::Transform> target, eResourceType type,
                                          int count);

    engine::Ref<engine::SceneObject> m_collectedParent; // of the icons
    ZT::SimpleSceneObjectPool m_collectedMetal, m_collectedCash, m_collectedGems, m_collectedCubes;
    engine::Ref<ZT::Variables> m_finished; // moves to the plot whose builder is done
    engine::Ref<SelectedBuildingWidget> m_selectedWidget;
    std::vector<engine::Ref<BuildingPlotWidget>> m_plotWidgets; // by name
    std::vector<engine::Ref<LockedBaseAreaWidget>> m_lockedBaseAreas;
    engine::Ref<engine::ScrollView> m_scroll;
    engine::Ref<UIZoomImage> m_zoom;
    engine::Ref<VIPWidget> m_vipWidget;
    engine::TaskHandle m_scrollTask, m_viewportTask;
    struct Outlook {
        engine::Vector3 m_position;
        float m_zoom;
    };
    std::optional<Outlook> m_before; // what the player saw until a plot was looked at
    bool m_isScrollCancellable = false, m_hideCollectAndUpgrade = false;
    float m_filledWidth = 0; // of the view, when the zoom was last fitted to it
    static const bool g_described;
};
