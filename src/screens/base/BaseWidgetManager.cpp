#include "screens/base/BaseWidgetManager.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "engine/ui/widgets/ScrollView.h"
#include "foundation/maths/CurveUtils.h"
#include "gamedata/settings/ClientTweakParams.h"
#include "player/base/BaseData.h"
#include "player/PlayerResources.h"
#include "player/PlayerSubscriptions.h"
#include "player/PlayerTutorial.h"
#include "player/WhoPlays.h"
#include "screens/base/BuildingPlotWidget.h"
#include "screens/base/LockedBaseAreaWidget.h"
#include "screens/base/SelectedBuildingWidget.h"
#include "screens/shop/VIPWidget.h"
#include "sound/SoundManager2D.h"
#include "ui/dd/Variables.h"
#include "ui/screens/WhileShown.h"
#include "ui/scrolling/UIZoomImage.h"

using engine::Ref, engine::RectTransform, engine::Vector2, engine::Vector3, engine::World;

static constexpr int ICONS = 20;         // of each kind
static constexpr float LOW_PLOT = -1200; // below it, a plot needs room for its panel
static constexpr float PANEL_ROOM = 120;
static constexpr float VIEWPORT_SPEED = 2; // ways a second
static constexpr float PAN_SPEED = 0.33f;

void BaseWidgetManager::Awake()
{
    SceneSingleton::Awake();
    for (ZT::SimpleSceneObjectPool* pool : {&m_collectedMetal, &m_collectedCash, &m_collectedGems, &m_collectedCubes})
        pool->Init(m_collectedParent ? m_collectedParent.Get() : &Owner(), ICONS);
    m_scroll = GetAbove<engine::ScrollView>();
    m_zoom = GetAbove<UIZoomImage>();
    m_vipWidget = GetBelow<VIPWidget>(true);
    m_selectedWidget = GetBelow<SelectedBuildingWidget>(true);
    m_plotWidgets = Owner().GetAllBelow<BuildingPlotWidget>(true);
    std::ranges::stable_sort(m_plotWidgets, {}, [](const auto& plot) -> const std::string& { return plot->Name(); });
    m_lockedBaseAreas = Owner().GetAllBelow<LockedBaseAreaWidget>(true);
}

void BaseWidgetManager::Start()
{
    m_zoom->SetMaxZoomScale(ClientTweakParams::Instance()->m_maxBaseZoom);
    m_zoom->m_onDragStartEvent.Add(this, &BaseWidgetManager::CancelScroll);
}

// In a window wider than the city, the smallest zoom still fills it.
void BaseWidgetManager::FillViewport()
{
    const float width = Viewport().Size().x;
    if (std::exchange(m_filledWidth, width) == width) return;
    const float before = m_zoom->CurrentZoom(), smallest = std::max(1.0f, width / RectTransform::Of(*this).Size().x);
    m_zoom->SetMinZoomScale(smallest);
    m_zoom->ApplyScale(Vector3(smallest, smallest, smallest));
    GetTransform().SetLocalPosition(m_zoom->RestrictScrollPos(GetTransform().LocalPosition() * (smallest / before), smallest));
}

// What is open keeps the menus away: out of sight it would leave a dark town and no way on.
void BaseWidgetManager::CloseOutOfSight()
{
    if (SelectedPlot() == -1 || IsScrolling || m_scrollTask) return;
    const Vector3 place = Viewport().InverseTransformPoint(m_selectedWidget->GetTransform().Position());
    if (Viewport().LocalRect().Contains({place.x, place.y})) return;
    ReduceScrollArea();
    m_selectedWidget->Disable();
}

void BaseWidgetManager::Update()
{
    FillViewport();
    if (!PlayerData::Instance()) return;
    CloseOutOfSight();
    PlayerData::GetBase()->CheckBuildingUpgrades();
    if (m_hideCollectAndUpgrade == PlayerData::GetBase()->HideCollectAndUpgrade) return;
    m_hideCollectAndUpgrade = !m_hideCollectAndUpgrade;
    OnBaseUpdated();
}

void BaseWidgetManager::OnDisable()
{
    IsScrolling = false;
    if (m_finished) m_finished->Owner().SetActive(false); // or it would be told again with each return
    for (ZT::SimpleSceneObjectPool* pool : {&m_collectedMetal, &m_collectedCash, &m_collectedGems, &m_collectedCubes}) pool->ReturnAll();
}

void BaseWidgetManager::OnTransitionInStarted()
{
    NumberPlots();
    for (const auto& area : m_lockedBaseAreas) area->Init();
    m_hideCollectAndUpgrade = PlayerData::GetBase()->HideCollectAndUpgrade;
    Viewport().SetOffsets({}, Viewport().OffsetMax());
    m_selectedWidget->Disable();
    m_before.reset();
    ZT::WhileShown(this, PlayerData::GetBase()->m_baseUpdatedEvents, &BaseWidgetManager::OnBaseUpdated);
    ShowVip();
}

// Ordinary plots are counted, those for one kind of building keep their numbers.
void BaseWidgetManager::NumberPlots()
{
    int next = 0;
    for (const auto& plot : m_plotWidgets) plot->Init(plot->SpecialPlotIndex() ? plot->SpecialPlotIndex() : next++);
}

void BaseWidgetManager::ShowVip()
{
    if (!m_vipWidget || !PlayerData::GetTutorial()->IsLessonDone(PlayerTutorial::eLesson::Epilogue)) return;
    using eState = SubscriptionData::eState;
    double nextChange = 0;
    const eState state = PlayerData::GetSubscriptions()->GetSubscription("vip")->GetState(nextChange);
    const bool hasDailyDrop = PlayerData::GetResources()->GetFuel(PlayerResources::eFuelType::daily_drop) > 0;
    if (state != eState::COLLECT && !(state == eState::BUY && hasDailyDrop)) return;
    const float zoom = m_zoom->CurrentZoom();
    GetTransform().SetLocalPosition(m_zoom->RestrictScrollPos(m_vipWidget->GetTransform().LocalPosition() * -zoom, zoom));
}

void BaseWidgetManager::OnFocus()
{
    OnBaseUpdated(); // a camp may have been put to work
    if (SelectedPlot() == -1) ReduceScrollArea();
    const bool isLedToAPlot = IsScrolling && !m_isScrollCancellable;
    if (SelectedPlot() == -1 && !isLedToAPlot) LookBack(); // the scrapyard's plot has a lower number
}

void BaseWidgetManager::OnBaseUpdated()
{
    for (const auto& plot : m_plotWidgets) plot->Refresh();
    m_selectedWidget->Refresh();
}

// Plots

Ref<BuildingPlotWidget> BaseWidgetManager::GetPlotWidget(int plotIndex) const
{
    const auto found = std::ranges::find(m_plotWidgets, plotIndex, [](const auto& plot) { return plot->PlotIndex(); });
    return found == m_plotWidgets.end() ? Ref<BuildingPlotWidget>() : *found;
}

Vector3 BaseWidgetManager::GetPlotPosition(int plotIndex) const { return GetPlotWidget(plotIndex)->GetTransform().Position(); }
int BaseWidgetManager::SelectedPlot() const { return m_selectedWidget->SelectedPlotIndex(); }

void BaseWidgetManager::OnBuildingSelected(int plotIndex)
{
    if (const Ref<BuildingPlotWidget> plot = GetPlotWidget(plotIndex)) OnBuildingSelected(*plot);
}

void BaseWidgetManager::OnBuildingSelected(BuildingPlotWidget& plotWidget)
{
    if (plotWidget.GetTransform().LocalPosition().y < LOW_PLOT)
        MakeRoom(PANEL_ROOM);
    else
        ReduceScrollArea();
    m_selectedWidget->Enable(plotWidget);
}

void BaseWidgetManager::OnBackgroundClicked()
{
    ReduceScrollArea();
    m_selectedWidget->Disable();
    LookBack();
}

// The stronghold has a dialog for it.
void BaseWidgetManager::OnBuildingFinished(const BuildingPlotWidget& plotWidget)
{
    const BuildingData& building = *plotWidget.BuildingData();
    if (building.BuildingType() == eBuildingType::stronghold) return;
    if (const auto sounds = SoundManager2D::Instance()) sounds->PlaySound("build_done");
    if (!m_finished) return;
    m_finished->Owner().SetActive(false); // it may still be at another one
    m_finished->GetTransform().SetPosition(plotWidget.GetTransform().Position());
    m_finished->Owner().SetActive(true);
    m_finished->SetVariable("building_type", building.BuildingType());
    m_finished->SetVariable("level", building.Level());
}

// Looking around

bool BaseWidgetManager::SupressPlayerInput() const { return m_zoom->SupressPlayerInput; }
void BaseWidgetManager::SetSupressPlayerInput(bool suppress) { m_zoom->SupressPlayerInput = suppress; }
float BaseWidgetManager::CurrentZoom() const { return m_zoom->CurrentZoom(); }
RectTransform& BaseWidgetManager::Viewport() const { return m_scroll->Viewport(); }

// For what lies over the lower part of the view.
void BaseWidgetManager::MakeRoom(float height)
{
    Stop(m_viewportTask);
    SetRoom({0, height});
}

// The picture doesn't jump.
void BaseWidgetManager::SetRoom(Vector2 room)
{
    const Vector2 change = room - Viewport().OffsetMin();
    Viewport().SetOffsets(room, Viewport().OffsetMax());
    GetTransform().SetLocalPosition(GetTransform().LocalPosition() - Vector3(change) / 2);
}

Vector3 BaseWidgetManager::RoomThatStays() const { return m_viewportTask ? Vector3() : Vector3(Viewport().OffsetMin()); }

void BaseWidgetManager::ReduceScrollArea()
{
    Stop(m_viewportTask);
    if (Viewport().OffsetMin() != Vector2()) StartTask(m_viewportTask, MoveViewportBack());
}

engine::Task BaseWidgetManager::MoveViewportBack()
{
    const Vector2 from = Viewport().OffsetMin();
    for (float t = 0; t < 1; t += VIEWPORT_SPEED * World::Current().DeltaTime()) {
        SetRoom(from * (1 - t));
        co_await engine::NextFrame();
    }
    SetRoom({});
}

void BaseWidgetManager::ScrollToPlot(int plot, bool zoom, bool cancellable)
{
    const Ref<BuildingPlotWidget> widget = GetPlotWidget(plot);
    if (!widget) return;
    if (SelectedPlot() != plot) { // or it would stay open out of sight, and keep the menus away
        ReduceScrollArea();
        m_selectedWidget->Disable();
    }
    const Vector3 position = GetTransform().InverseTransformPoint(widget->GetTransform().Position());
    ScrollToPosition(position, zoom ? m_zoom->MaxZoom() : m_zoom->CurrentZoom(), cancellable);
}

void BaseWidgetManager::ScrollToPosition(Vector3 position, float zoom, bool cancellable)
{
    StartScroll(Scroll(position - RoomThatStays() / 2, zoom), cancellable);
}

void BaseWidgetManager::RememberView()
{
    if (!m_before) m_before = {GetTransform().LocalPosition(), m_zoom->CurrentZoom()};
}

void BaseWidgetManager::LookAt(int plot, bool cancellable)
{
    RememberView();
    ScrollToPlot(plot, false, cancellable);
}

void BaseWidgetManager::LookAtAbove(float covered, int plot)
{
    const Ref<BuildingPlotWidget> widget = GetPlotWidget(plot);
    if (!widget) return;
    RememberView();
    MakeRoom(covered); // the lowest plots come up as well
    StartScroll(Scroll(GetTransform().InverseTransformPoint(widget->GetTransform().Position()), m_zoom->CurrentZoom()), true);
}

void BaseWidgetManager::LookBack()
{
    if (m_before) StartScroll(ScrollBack(), true);
}

void BaseWidgetManager::PanAcrossBase() { StartScroll(Pan(), false); }

void BaseWidgetManager::SnapToScroll(float normalisedHorizontalPos, float zoom)
{
    const Vector2 view = Viewport().Size(), city = RectTransform::Of(*this).Size();
    zoom = std::max({zoom, view.x / city.x, view.y / city.y}); // the city has no edges
    m_zoom->ApplyScaleUnclamped({zoom, zoom, zoom});
    m_scroll->SetNormalisedPosition({normalisedHorizontalPos, m_scroll->NormalisedPosition().y});
}

void BaseWidgetManager::StartScroll(engine::Task scroll, bool cancellable)
{
    Stop(m_scrollTask);
    m_scroll->StopMovement();
    m_isScrollCancellable = cancellable;
    IsScrolling = true;
    StartTask(m_scrollTask, std::move(scroll));
}

void BaseWidgetManager::CancelScroll()
{
    if (!m_scrollTask || !m_isScrollCancellable) return;
    Stop(m_scrollTask);
    IsScrolling = false;
}

engine::Task BaseWidgetManager::Scroll(Vector3 target, float zoom)
{
    const auto room = [this] { return Vector3(Viewport().OffsetMin()); }; // it may go meanwhile
    const Vector3 start = GetTransform().LocalPosition() + room() / 2,
                  end = m_zoom->RestrictScrollPos(target * -zoom, zoom) + RoomThatStays() / 2;
    const float startZoom = m_zoom->CurrentZoom();
    for (float t = 0; t < 1;) {
        t = std::min(1.0f, t + World::Current().DeltaTime());
        const float scale = startZoom + (zoom - startZoom) * t;
        m_zoom->ApplyScaleUnclamped({scale, scale, scale});
        GetTransform().SetLocalPosition(engine::Lerp(start, end, CurveUtils::SineOut(t)) - room() / 2);
        co_await engine::NextFrame();
    }
    IsScrolling = false;
}

engine::Task BaseWidgetManager::ScrollBack()
{
    const Outlook before = *m_before;
    co_await Scroll(before.m_position / -before.m_zoom, before.m_zoom);
    m_before.reset();
}

engine::Task BaseWidgetManager::Pan()
{
    for (float t = 0; t < 1;) {
        t = std::min(1.0f, t + PAN_SPEED * World::Current().DeltaTime());
        m_scroll->SetNormalisedPosition({CurveUtils::SineInOut(1 - t), m_scroll->NormalisedPosition().y});
        co_await engine::NextFrame();
    }
    IsScrolling = false;
}

const bool BaseWidgetManager::g_described = engine::Describe<BaseWidgetManager>("BaseWidgetManager")
                                                .Set<&BaseWidgetManager::m_collectedParent>("collected_parent")
                                                .Set<&BaseWidgetManager::m_collectedMetal>("collected_metal")
                                                .Set<&BaseWidgetManager::m_collectedCash>("collected_cash")
                                                .Set<&BaseWidgetManager::m_collectedGems>("collected_gems")
                                                .Set<&BaseWidgetManager::m_collectedCubes>("collected_cubes")
                                                .Set<&BaseWidgetManager::m_finished>("finished")
                                                .On<&BaseWidgetManager::OnTransitionInStarted>("OnTransitionInStarted")
                                                .On<&BaseWidgetManager::OnTransitionOutStarted>("OnTransitionOutStarted")
                                                .On<&BaseWidgetManager::OnFocus>("OnFocus")
                                                .On<&BaseWidgetManager::OnBackgroundClicked>("OnBackgroundClicked")
                                                .On<&BaseWidgetManager::TestHighlight>("TestHighlight")
                                                .On<&BaseWidgetManager::TestHighlight2>("TestHighlight2")
                                                .On<&BaseWidgetManager::CollectVipClicked>("CollectVipClicked");
